import type { BufferGeometry } from "three";
import { smoothStep } from "../../../core/easing";
import type { Side, Span, TerrainField } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { roadHalfWidthM, roadProfileHeight } from "../../routes/roadProfile";
import type { RoadKit } from "../roadKit";
import { intersectSpans, subtractSpans } from "../../routes/spans";
import { extrudeAlongRoute, stationsOf, type StripVertex } from "./extrude";
import { apronShape, heightOn, kerbProfile, onSide, type Profile, roadProfile } from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";

const stepM = 2;
/**
 * Distance from the road's middle from which, at a fork, the asphalt's image is that of places nearer to the middle: no
 * dust gathers and no edge breaks off where wheels cross.
 */
const plainFromM = 3.6;
/** Texture coordinates across the road at the seam with the apron, and at the apron's outer edge. */
const [seamU, apronU] = [0.8, 0.68];
const joinedProfile: Profile = [-roadHalfWidthM, -plainFromM, 0, plainFromM, roadHalfWidthM].map(
  (lat) => [lat, roadProfileHeight(lat)] as const,
);
/** Metres along the road over which its worn edge comes to an end. */
const fadeM = 6;

/** Finds where the asphalt of a link takes the place of shoulder or kerb. */
export function forkMouths(section: RoadSection, a: number, b: number, side: Side): Span[] {
  return intersectSpans(a, b, wholeMouths(section, a, b, side));
}

/**
 * Measures each mouth over its whole length, also beyond `a` and `b`: sections that meet within one must find the same.
 */
function wholeMouths({ world: { field }, route, forks }: RoadSection, a: number, b: number, side: Side): Span[] {
  // Two places beside the asphalt are looked at: where the roads part, the link first shows right at the edge.
  const isOnLink = (d: number) =>
    [roadHalfWidthM + 0.1, 5.3].some((lat) => {
      const { x, z } = besideRoute(route, d, side * lat);
      return toLink(field, x, z) < roadHalfWidthM - 0.1;
    });
  const here = forks.filter((fork) => fork.side === side && fork.a < b && fork.b > a);
  return here.flatMap((fork): Span[] => {
    let first: number | undefined;
    let last = fork.a;
    for (let d = fork.a; d <= fork.b; d += stepM) {
      if (!isOnLink(d)) continue;
      first ??= d;
      last = d;
    }
    return first === undefined ? [] : [[first, last]];
  });
}

/** Builds the asphalt of a road from `a` to `b`. Its edges are worn, except where another road joins it. */
export function asphaltStrips(section: RoadSection, a: number, b: number): BufferGeometry[] {
  const { route, start } = section;
  const strip = ([from, to]: Span, profile: Profile) =>
    extrudeAlongRoute(route, from, to, profile, { step: stepM, vScale: 72 }, start);
  const mouths = ([-1, 1] as const).flatMap((side) => wholeMouths(section, a, b, side).map((span) => ({ side, span })));
  const plain = subtractSpans(
    a,
    b,
    mouths.map(({ span }) => span),
    1e-6,
  );
  const joined = subtractSpans(a, b, plain, 1e-6).map((span) => {
    const geometry = strip(span, joinedProfile);
    const { uv } = geometry.attributes;
    const across = joinedProfile.length;
    for (const [station, d] of stationsOf(...span, stepM).entries()) {
      for (const {
        side,
        span: [first, last],
      } of mouths) {
        const vertex = station * across + (side > 0 ? across - 1 : 0);
        const edgeU = 1 + (seamU - 1) * smoothStep(0, fadeM, Math.min(d - first, last - d));
        if (d >= first && d <= last) uv.setX(vertex, side > 0 ? edgeU : 1 - edgeU);
      }
    }
    return geometry;
  });
  return [...plain.map((span) => strip(span, roadProfile)), ...joined];
}

/** Returns the distance to the middle of the nearest link; infinite beyond a road's width. */
function toLink({ roads }: TerrainField, x: number, z: number): number {
  return Math.min(...roads.slice(1).map(({ index }) => index.nearest(x, z, 2 * roadHalfWidthM)?.d ?? Infinity));
}

/**
 * Finds both stretches of a link that run on the main road, where the link has no edge on this side. The outer edge
 * leaves the main road long before the inner one.
 */
export function sharedEnds({ link, route, world: { index } }: RoadSection, side: Side): Span[] {
  if (!link) return [];
  const isShared = (d: number) => {
    const { x, z } = besideRoute(route, d, side * roadHalfWidthM);
    return index.nearest(x, z, roadHalfWidthM + 0.2) !== undefined;
  };
  let [first, last] = [0, route.length];
  while (first < last && isShared(first + stepM)) first += stepM;
  while (last > first && isShared(last - stepM)) last -= stepM;
  return [
    [0, first],
    [last, route.length],
  ];
}

/**
 * Ends a pavement, and the verge below it, at the edge of a link's asphalt: otherwise, riders would run into its
 * corner.
 */
export function keepOffLinks({ world: { field }, forks }: RoadSection): (vertex: StripVertex) => void {
  return (vertex) => {
    if (!forks.some(({ a, b }) => a <= vertex.distanceM && vertex.distanceM <= b)) return;
    const overM = Math.min(roadHalfWidthM - toLink(field, vertex.x, vertex.z), Math.abs(vertex.lat) - kerbProfile.back);
    if (overM <= 0) return;
    const byM = -Math.sign(vertex.lat) * overM;
    vertex.lat += byM;
    vertex.x -= vertex.dirZ * byM;
    vertex.z += vertex.dirX * byM;
  };
}

/** Adds the asphalt that joins the main road's edge to a link. */
export function addApron(
  { route, start, world: { field } }: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  [a, b]: Span,
  side: Side,
): void {
  const keepOnLink = (vertex: StripVertex) => {
    if (Math.abs(vertex.lat) <= roadHalfWidthM) return;
    const beyondM = toLink(field, vertex.x, vertex.z) - roadHalfWidthM;
    if (beyondM <= 0) return;
    const lat = Math.max(roadHalfWidthM, Math.abs(vertex.lat) - beyondM);
    const { x, z } = besideRoute(route, vertex.distanceM, side * lat);
    Object.assign(vertex, { x, z, y: vertex.y - vertex.h + heightOn(apronShape, lat) });
  };
  const apron = extrudeAlongRoute(
    route,
    a,
    b,
    onSide(apronShape, side),
    { step: stepM, vScale: 72, move: keepOnLink },
    start,
  );
  const { uv } = apron.attributes;
  // The strip runs from left to right on both sides, as the road does.
  const [from, to] = side > 0 ? [seamU, apronU] : [1 - apronU, 1 - seamU];
  for (let i = 0; i < uv.count; i++) uv.setX(i, from + (to - from) * uv.getX(i));
  meshes.add(apron, kit.linkAsphalt, false);
}

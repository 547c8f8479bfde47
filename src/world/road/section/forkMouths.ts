import type { Side, Span, TerrainField } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { roadHalfWidthM } from "../../routes/roadProfile";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute, type StripVertex } from "./extrude";
import { heightOn, onSide, type Profile } from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { intersectSpans } from "./spans";

const stepM = 2;
/** From the edge of the road down below that of the link, which lies a little deeper. */
const apronShape: Profile = [[roadHalfWidthM, 0], [5.7, -0.06], [6.4, -0.19]];
/** The part of a road's width that it shows: dust at the seam, then plain asphalt. */
const dustySeam = [1, 0.8] as const;

/** Where the asphalt of a link takes the place of shoulder or kerb. */
export function forkMouths({ world: { field }, route, forks }: RoadSection, a: number, b: number, side: Side): Span[] {
  // Where the roads part, the link first shows right beside the asphalt.
  const isOnLink = (d: number) => [roadHalfWidthM + 0.1, 5.3].some((lat) => {
    const { x, z } = besideRoute(route, d, side * lat);
    return toLink(field, x, z) < roadHalfWidthM - 0.1;
  });
  const here = forks.filter((fork) => fork.side === side && fork.a < b && fork.b > a);
  // Each is measured whole: sections that meet within a mouth must find the same one.
  return intersectSpans(a, b, here.flatMap((fork): Span[] => {
    let first: number | undefined;
    let last = fork.a;
    for (let d = fork.a; d <= fork.b; d += stepM) {
      if (!isOnLink(d)) continue;
      first ??= d;
      last = d;
    }
    return first === undefined ? [] : [[first, last]];
  }));
}

/** To the middle of the nearest link, infinite when it is far away. */
function toLink({ roads }: TerrainField, x: number, z: number): number {
  return Math.min(...roads.slice(1).map(({ index }) => index.nearest(x, z, 2 * roadHalfWidthM)?.d ?? Infinity));
}

/** The ends of a link run on the main road. Its edges begin where they leave that, the outer one long before the inner one. */
export function sharedEnds({ link, route, world: { index } }: RoadSection, side: Side): Span[] {
  if (!link) return [];
  const isShared = (d: number) => {
    const { x, z } = besideRoute(route, d, side * roadHalfWidthM);
    return index.nearest(x, z, roadHalfWidthM + 0.2) !== undefined;
  };
  let [first, last] = [0, route.length];
  while (first < last && isShared(first + stepM)) first += stepM;
  while (last > first && isShared(last - stepM)) last -= stepM;
  return [[0, first], [last, route.length]];
}

/** Joins the asphalt of the two roads. */
export function addApron({ route, start, world: { field } }: RoadSection, kit: RoadKit, meshes: SectionMeshes, [a, b]: Span, side: Side): void {
  const keepOnLink = (vertex: StripVertex) => {
    if (Math.abs(vertex.lat) <= roadHalfWidthM) return;
    const beyondM = toLink(field, vertex.x, vertex.z) - roadHalfWidthM;
    if (beyondM <= 0) return;
    const lat = Math.max(roadHalfWidthM, Math.abs(vertex.lat) - beyondM);
    const { x, z } = besideRoute(route, vertex.distanceM, side * lat);
    Object.assign(vertex, { x, z, y: vertex.y - vertex.h + heightOn(apronShape, lat) });
  };
  const apron = extrudeAlongRoute(route, a, b, onSide(apronShape, side), { step: stepM, vScale: 72, move: keepOnLink }, start);
  const { uv } = apron.attributes;
  // The strip runs from left to right on both sides.
  const [from, to] = side > 0 ? dustySeam : dustySeam.toReversed();
  for (let i = 0; i < uv.count; i++) uv.setX(i, from + (to - from) * uv.getX(i));
  meshes.add(apron, kit.linkAsphalt, false);
}

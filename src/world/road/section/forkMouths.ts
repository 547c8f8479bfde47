import type { Side, Span } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { roadHalfWidthM } from "../../routes/roadProfile";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute } from "./extrude";
import { onSide, type Profile } from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { intersectSpans } from "./spans";

const stepM = 2;
/** From the edge of the road down below that of the link, which lies a little deeper. */
const apronShape: Profile = [[roadHalfWidthM, 0], [6.4, -0.075], [7.4, -0.25]];
/** The part of a road's width that it shows: dust at the seam, then plain asphalt. */
const dustySeam = [1, 0.7] as const;

/** Where the asphalt of a link takes the place of shoulder or kerb. */
export function forkMouths({ world: { field }, route, forks }: RoadSection, a: number, b: number, side: Side): Span[] {
  const links = field.roads.slice(1);
  const isOnLink = (d: number) => {
    const { x, z } = besideRoute(route, d, side * 6);
    return links.some(({ index }) => index.nearest(x, z, roadHalfWidthM - 0.2));
  };
  return intersectSpans(a, b, forks.filter((fork) => fork.side === side).map((fork): Span => [fork.a, fork.b])).flatMap(([from, to]) => {
    let first: number | undefined;
    let last = from;
    for (let d = from; d <= to; d += stepM) {
      if (!isOnLink(d)) continue;
      first ??= d;
      last = d;
    }
    return first === undefined || last === first ? [] : [[first, last] as const];
  });
}

/** Joins the asphalt of the two roads. */
export function addApron({ route, start }: RoadSection, kit: RoadKit, meshes: SectionMeshes, [a, b]: Span, side: Side): void {
  const apron = extrudeAlongRoute(route, a, b, onSide(apronShape, side), { step: stepM, vScale: 72 }, start);
  const { uv } = apron.attributes;
  const [from, to] = dustySeam;
  for (let i = 0; i < uv.count; i++) uv.setX(i, from + (to - from) * uv.getX(i));
  meshes.add(apron, kit.linkAsphalt, false);
}

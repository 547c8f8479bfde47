import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { pinnacle } from "../gothic/pinnacle";
import {
  aisleEaves,
  type CathedralContext,
  cathedralGablet,
  choirX,
  clerestoryZ,
  eaves,
  palette,
  parapet,
  ridgeRise,
  roofing,
  stoneTone,
} from "./cathedralContext";

const choirSides = 7;
const sideRad = Math.PI / choirSides;
export const ambulatoryR = 15;
const chapelR = 3.7;
const chapelAt = 16.5;
const middle: GroundPoint = [choirX, 0];

const onCircle = ([x, z]: GroundPoint, radius: number, angle: number): GroundPoint => [
  x + radius * Math.cos(angle),
  z + radius * Math.sin(angle),
];
/** Corner k of the choir, from 0 to 7, seen from its middle. */
export const choirCorner = (k: number, radius: number): GroundPoint =>
  onCircle(middle, radius, k * sideRad - Math.PI / 2);

/** The choir's round end, with a passage around it and seven chapels. */
export function* choir(context: CathedralContext): Steps {
  const { b, hi } = context;
  for (let k = 0; k < choirSides; k++) {
    const [upper, lower] = [clerestoryZ, ambulatoryR].map(
      (radius) => [choirCorner(k, radius), choirCorner(k + 1, radius)] as const,
    );
    const wide = 2 * Math.sin(sideRad / 2);
    b.walls(
      upper,
      19,
      eaves,
      palette.main,
      stoneCellSpec("LANCET4", clerestoryZ * wide, 12.85, [upper[0][0], 19.3, upper[0][1]]),
      middle,
    );
    b.walls(
      lower,
      -0.5,
      aisleEaves,
      palette.main,
      stoneCellSpec("LANCET2", ambulatoryR * wide, 19.7, [lower[0][0], -0.2, lower[0][1]]),
      middle,
    );
    const ring = [...upper, ...lower.toReversed()].map(([x, z]): Point => [x, aisleEaves, z]);
    b.poly(ring, palette.roof, roofing, { inside: [choirX, 0, 0] });
    const angle = (k + 0.5) * sideRad - Math.PI / 2;
    if (hi) {
      const out = ([x, z]: GroundPoint): GroundPoint => [x + 0.5 * Math.cos(angle), z + 0.5 * Math.sin(angle)];
      const [from, to] = upper.map(out);
      parapet(context, from, to, eaves, 1.3);
      const at = (share: number): GroundPoint => [
        from[0] + share * (to[0] - from[0]),
        from[1] + share * (to[1] - from[1]),
      ];
      cathedralGablet(context, at(0.1), at(0.9), 42, 8);
    }
    chapel(context, angle);
    yield;
  }
  const corners = Array.from({ length: choirSides + 1 }, (_, k) => choirCorner(k, clerestoryZ));
  b.cone(corners, eaves, [choirX, eaves + ridgeRise, 0], palette.roof, roofing);
}

function chapel(context: CathedralContext, angle: number): void {
  const { b, hi } = context;
  const tone = stoneTone(context);
  const centre = onCircle(middle, chapelAt, angle);
  const corners = Array.from({ length: 6 }, (_, j) => onCircle(centre, chapelR, angle + ((j - 2.5) * Math.PI) / 4));
  for (let j = 1; j < corners.length; j++) {
    const [from, to] = [corners[j - 1], corners[j]];
    const across = 2 * chapelR * Math.sin(Math.PI / 8);
    b.walls([from, to], -0.5, 17, tone, stoneCellSpec("LANCET2", across, 8.5, [from[0], 0, from[1]]), centre);
  }
  // The last side of this roof lies within the choir.
  b.cone([...corners, corners[0]], 17, [centre[0], 23.5, centre[1]], palette.roof, stoneCellSpec("ROOF", 2));
  if (!hi) return;
  pinnacle(b, centre[0], 23, centre[1], 4.5, 0.4, tone, true);
  for (const [x, z] of corners.slice(1, -1)) pinnacle(b, x, 16.5, z, 5.5, 0.38, tone, true);
}

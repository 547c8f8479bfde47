import { goldenAngle } from "../../../../../core/numbers";
import { seededRandom } from "../../../../../core/random";
import type { Point } from "../../../../mesh/polygons";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { rockLump } from "../../kit/details";
import { landmarkTiles } from "../../kit/landmarkPalette";
import { pavingM } from "./marketPaving";

interface SquareTree {
  x: number;
  z: number;
  size: number;
}

/**
 * Three trees in a row behind the stalls on one side. On the other, from where riders come, there is only one, beside
 * the church: riders see the square and the tower between the trees.
 */
export const squareTrees: readonly SquareTree[] = [
  { x: 12.9, z: 18.5, size: 1 },
  { x: 13.1, z: 9.5, size: 0.95 },
  { x: 12.6, z: 2.8, size: 1.05 },
  { x: -12.9, z: 2.8, size: 0.85 },
];
const greens = [0x7a9a45, 0x86a650, 0x6f913f];
/** Colour of the shade between the leaves. */
const inside = 0x55753a;
const leafM = 0.55;
const { plain } = landmarkTiles;

/** A lime tree that is cut round. Leaves stand out all over its crown. */
export function buildSquareTree(
  { stone: b, cloth }: LandmarkBuilderSet,
  { x, z, size }: SquareTree,
  isHigh: boolean,
): void {
  const seed = Math.round(11160 + 3 * x + z);
  b.prism(x, z, pavingM, pavingM + 3.4 * size, 0.28 * size, 0.22 * size, isHigh ? 8 : 4, 0x5a4532, plain, {
    round: true,
    top: null,
  });
  const crowns = [
    { middle: [x, pavingM + 5.2 * size, z], half: [2.7 * size, 2.2 * size] },
    { middle: [x + 0.9 * size, pavingM + 6.6 * size, z - 0.6 * size], half: [1.8 * size, 1.6 * size] },
  ] as const;
  crowns.forEach(({ middle, half: [wide, high] }, i) => {
    const green = greens[(seed + i) % 3];
    const inner = isHigh ? 0.88 : 1;
    rockLump(cloth, ...middle, inner * wide, inner * high, inner * wide, isHigh ? inside : green, plain, seed + i, 1);
    if (isHigh) leaves(cloth, middle, wide, high, green, seed + i, i ? 260 : 620);
  });
}

/** Bunches of leaves, shaded like the round crown that they make up. */
function leaves(
  cloth: LandmarkBuilderSet["cloth"],
  [x, y, z]: Point,
  wide: number,
  high: number,
  green: number,
  seed: number,
  count: number,
): void {
  const random = seededRandom(seed);
  const spread = () => leafM * (random() - 0.5) * 1.2;
  for (let k = 0; k < count; k++) {
    const [up, turn] = [(2 * (k + 0.5)) / count - 1, goldenAngle * k];
    const flat = Math.sqrt(1 - up * up);
    const out: Point = [flat * Math.cos(turn), up, flat * Math.sin(turn)];
    const far = 0.86 + 0.16 * random();
    const corner = (): Point => [
      x + out[0] * wide * far + spread(),
      y + out[1] * high * far + spread(),
      z + out[2] * wide * far + spread(),
    ];
    cloth.poly([corner(), corner(), corner()], green, plain, {
      inside: [x, y, z],
      normals: [out, out, out],
      vary: 0.22,
    });
  }
}

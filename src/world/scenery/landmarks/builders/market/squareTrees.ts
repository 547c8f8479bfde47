import { goldenAngle } from "../../../../../core/numbers";
import { seededRandom } from "../../../../../core/random";
import type { Point } from "../../../../mesh/polygons";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { rockLump } from "../../kit/details";
import { landmarkTiles } from "../../kit/landmarkPalette";
import { pavingM } from "./marketPaving";

interface SquareTree { x: number; z: number; size: number }

export const squareTrees: readonly SquareTree[] = [{ x: -12.5, z: 18.5, size: 1.05 }, { x: 12.5, z: 18.5, size: 1 }, { x: -12.5, z: 2.8, size: 0.95 }, { x: 12.5, z: 2.8, size: 1.1 }];
const greens = [0x4F6E34, 0x5B7A3A, 0x46652F];
const { plain } = landmarkTiles;

/** A lime tree that is cut round. Leaves stand out all over its crown. */
export function buildSquareTree({ stone: b, cloth }: LandmarkBuilderSet, { x, z, size }: SquareTree, isHigh: boolean): void {
  const seed = Math.round(11160 + 3 * x + z);
  b.prism(x, z, pavingM, pavingM + 2.6 * size, 0.28 * size, 0.22 * size, isHigh ? 8 : 4, 0x5A4532, plain, { round: true, top: null });
  const crowns = [{ middle: [x, pavingM + 4.6 * size, z], half: [2.8 * size, 2.4 * size] }, { middle: [x + 0.9 * size, pavingM + 5.9 * size, z - 0.6 * size], half: [1.8 * size, 1.6 * size] }] as const;
  crowns.forEach(({ middle, half: [wide, high] }, i) => {
    const green = greens[(seed + i) % 3];
    const inner = isHigh ? 0.88 : 1;
    rockLump(cloth, ...middle, inner * wide, inner * high, inner * wide, green, plain, seed + i, 1);
    if (isHigh) leaves(cloth, middle, wide, high, green, seed + i, i ? 130 : 300);
  });
}

/** Bunches of them, lit as the round crown that they make up. */
function leaves(cloth: LandmarkBuilderSet["cloth"], [x, y, z]: Point, wide: number, high: number, green: number, seed: number, count: number): void {
  const random = seededRandom(seed);
  const spread = () => 0.8 * (random() - 0.5);
  for (let k = 0; k < count; k++) {
    const [up, turn] = [2 * (k + 0.5) / count - 1, goldenAngle * k];
    const flat = Math.sqrt(1 - up * up);
    const out: Point = [flat * Math.cos(turn), up, flat * Math.sin(turn)];
    const far = 0.86 + 0.16 * random();
    const corner = (): Point => [x + out[0] * wide * far + spread(), y + out[1] * high * far + spread(), z + out[2] * wide * far + spread()];
    cloth.poly([corner(), corner(), corner()], green, plain, { inside: [x, y, z], normals: [out, out, out], vary: 0.22 });
  }
}

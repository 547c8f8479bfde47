import type { ScatterRules } from "../records";
import { fbmNoise } from "../space/valueNoise";

/** From 0 to 1. Woods stand where it lies above 1 − `forestCover`, and the ground below them is their floor. */
export function woodsAt({ forestScale }: ScatterRules, x: number, z: number, seed: number): number {
  return 0.5 * fbmNoise(x / forestScale, z / forestScale, seed + 31, 3) + 0.5;
}

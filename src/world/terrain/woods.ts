import type { ScatterRules } from "../records";
import { fbmNoise } from "../space/valueNoise";

/**
 * Noise that tells where woods stand, 0 to 1: where it lies above 1 − `forestCover`. The ground there is forest floor.
 */
export function woodsAt({ forestScale }: ScatterRules, x: number, z: number, seed: number): number {
  return 0.5 * fbmNoise(x / forestScale, z / forestScale, seed + 31, 3) + 0.5;
}

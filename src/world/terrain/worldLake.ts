import { lerp, smoothStep } from "../../core/easing";
import type { BaseSample, FieldOptions, WorldLake } from "../records";
import { fbmNoise } from "../space/valueNoise";

/** The lake that a whole loop runs around, with its islands. `inside` is 1 within the loop. */
export function carveWorldLake(
  ground: BaseSample,
  lake: WorldLake,
  { flatR, seed, islands }: FieldOptions,
  inside: number,
  x: number,
  z: number,
): void {
  const shoreM = lake.shore * (0.6 + 0.8 * (0.5 + 0.5 * fbmNoise(x / 160, z / 160, seed + 11, 2)));
  const bed = lake.level - lake.depth * (0.7 + 0.3 * fbmNoise(x / 90, z / 90, seed + 13, 2));
  ground.h = lerp(ground.h, bed, smoothStep(0.75 * flatR, flatR + shoreM, ground.d) * inside);
  for (const island of islands ?? []) {
    const away = Math.hypot(x - island.x, z - island.z);
    if (away > 1.3 * island.r) continue;
    const rock =
      (island.h + 2) * smoothStep(1.25 * island.r, 0.25 * island.r, away) + 2 * fbmNoise(x / 30, z / 30, seed + 17, 2);
    ground.h = Math.max(ground.h, lake.level - 2 + rock);
  }
}

import { lerp, smoothStep } from "../../core/easing";
import type { BaseSample, CoastProfile } from "../records";
import { fbmNoise } from "../space/valueNoise";

/** Distance from the road to the shore line, with `extra` metres of land beyond the road's flat band. */
export function coastLineOffset(flatR: number, extra: number, x: number, z: number, seed: number): number {
  return flatR + 8 + extra + 5 * fbmNoise(x / 140, z / 140, seed + 53, 2);
}

/**
 * Distance from the shore line out to where the water begins: 8 m on beaches, which slope on beyond that line, 2 m at
 * cliffs.
 */
export function waterBeginsM(aboveSeaM: number): number {
  return lerp(8, 2, smoothStep(10, 26, aboveSeaM));
}

/** Low land runs out into a beach, high land ends in a cliff. `line` is what `coastLineOffset` gives there. */
export function carveCoast(
  ground: BaseSample,
  coast: CoastProfile,
  line: number,
  flatR: number,
  x: number,
  z: number,
  seed: number,
): void {
  const { level, depth } = coast;
  const ashore = line - ground.d;
  const before = ground.h;
  const high = smoothStep(10, 26, before - level);
  const wallFoot = level + lerp(0.3, 1, high);
  const run = Math.max(4, lerp(line - flatR, Math.min(line - flatR, 22), high));
  const wallSlope = (high * 1.5 * Math.max(0, before - wallFoot)) / run;

  let shaped: number;
  if (ashore > 0) {
    const foot = wallFoot + Math.min(lerp(1, 2, high), 0.25 * ashore);
    shaped = lerp(foot, before, smoothStep(lerp(0, 2, high), run, ashore));
  } else {
    const floor = level - depth * (0.7 + 0.3 * fbmNoise(x / 90, z / 90, seed + 13, 2));
    shaped = lerp(wallFoot, floor, smoothStep(0, lerp(90, 40, high), -ashore));
    if (wallSlope > 0) shaped = Math.max(floor, Math.min(shaped, wallFoot + wallSlope * ashore));
  }

  const weight = smoothStep(0.8 * flatR, flatR, ground.d);
  ground.h = lerp(before, shaped, weight);
  ground.lake = Math.max(ground.lake, weight * smoothStep(2, 10, -ashore));
  ground.sea = weight > 0.5 && ashore < 80;
  ground.seaS = ashore;
  ground.wallFoot = wallFoot;
  ground.wallSlope = wallSlope * weight;
  if (high > 0.1) ground.brinkS = ashore - 0.9 * run;
}

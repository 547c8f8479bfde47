import { smoothStep } from "../../core/easing";
import type { ReliefShape } from "../records";
import { fbmNoise, ridgedNoise } from "../space/valueNoise";

/** The relief of a world without landforms of its own: waves, a slow rise away from the road, ridges. */
export function plainRelief(shape: ReliefShape, seed: number, flatR: number, x: number, z: number, d: number): number {
  const waves =
    shape.noiseAmp * fbmNoise(x / shape.noiseScale, z / shape.noiseScale, seed) * smoothStep(flatR, flatR + 260, d);
  const rise =
    shape.riseCap * (1 - Math.exp((-Math.max(0, d - shape.riseStart) * shape.rise) / Math.max(1, shape.riseCap)));
  if (shape.ridgeAmp <= 0) return waves + rise;
  const ridges = ridgedNoise(x / shape.ridgeScale, z / shape.ridgeScale, seed + 3) * shape.ridgeAmp;
  return waves + rise + ridges * smoothStep(shape.riseStart, shape.riseStart + 500, d);
}

import { lerp } from "../../core/easing";
import { hash3 } from "./random";

/** Rises from 0 to 1. Both ends are flat, and their curvature is 0 as well. */
export function fade(t: number): number {
  return t * t * t * (t * (6 * t - 15) + 10);
}

/** Noise from −1 to less than 1, smooth between whole coordinates. */
export function valueNoise(x: number, y: number, seed: number): number {
  const ix = Math.floor(x);
  const iy = Math.floor(y);
  const fx = fade(x - ix);
  const near = lerp(hash3(ix, iy, seed), hash3(ix + 1, iy, seed), fx);
  const far = lerp(hash3(ix, iy + 1, seed), hash3(ix + 1, iy + 1, seed), fx);
  return lerp(near, far, fade(y - iy)) * 2 - 1;
}

export function fbmNoise(x: number, y: number, seed: number, octaves = 4): number {
  let sum = 0;
  let total = 0;
  let amplitude = 0.5;
  let frequency = 1;
  for (let k = 0; k < octaves; k++) {
    sum += valueNoise(x * frequency, y * frequency, seed + 1013 * k) * amplitude;
    total += amplitude;
    amplitude *= 0.5;
    frequency *= 2.03;
  }
  return sum / total;
}

/** Noise from 0 to 1, with sharp crests. */
export function ridgedNoise(x: number, y: number, seed: number, octaves = 4): number {
  let sum = 0;
  let total = 0;
  let amplitude = 0.5;
  let frequency = 1;
  for (let k = 0; k < octaves; k++) {
    const ridge = 1 - Math.abs(valueNoise(x * frequency, y * frequency, seed + 733 * k));
    sum += ridge * ridge * amplitude;
    total += amplitude;
    amplitude *= 0.5;
    frequency *= 2.1;
  }
  return sum / total;
}

import { hash3 } from "../../space/random";
import { NoiseRows } from "../../files/bakes/tileNoise";

/** Random number of a lattice point, from 0 to less than 1. The numbers repeat after `period` points. */
export function latticeHash(x: number, y: number, period: number, seed: number): number {
  return hash3(((x % period) + period) % period, ((y % period) + period) % period, seed);
}

export interface NoiseShape {
  /** Spots per side at first; each octave has twice as many. */
  frequency: number;
  octaves: number;
  seed: number;
  /** Strength of each octave relative to the one before. */
  persistence?: number;
  /** Share of the noise's width and height that the picture shows: below 1 stretches the noise, above 1 squeezes it. */
  part?: readonly [x: number, y: number];
}

/**
 * A square picture of soft noise, from 0 to less than 1. It repeats without a seam, except where `part` isn't a whole
 * number.
 */
export function noiseField(
  size: number,
  { frequency, octaves, seed, persistence = 0.5, part: [partX, partY] = [1, 1] }: NoiseShape,
): Float32Array {
  const field = new Float32Array(size * size);
  const total = Array.from({ length: octaves }, (_, i) => persistence ** i).reduce((sum, share) => sum + share);
  for (let octave = 0; octave < octaves; octave++) {
    const spots = frequency * 2 ** octave;
    const share = persistence ** octave / total;
    const noise = new NoiseRows(
      Float64Array.from({ length: size }, (_, x) => (x / size) * partX * spots),
      spots,
      spots,
      seed + 17 * octave,
      true,
    );
    for (let y = 0, k = 0; y < size; y++) {
      const row = noise.at((y / size) * partY * spots);
      for (let x = 0; x < size; x++, k++) field[k] += row[x] * share;
    }
  }
  return field;
}

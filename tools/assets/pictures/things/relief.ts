import { noise3, roughNoise3 } from "../../kit/noise";

/** Rolling ground, 0 to 1. */
export const hills = (x: number, z: number, sizeM: number, seed: number): number =>
  roughNoise3(x / sizeM, z / sizeM, 0, seed, 4);

/** Sharp crests with gullies running down from them, 0 to about 1. */
export function peaks(x: number, z: number, sizeM: number, seed: number): number {
  let [sum, share, weight, scale] = [0, 0.55, 1, 1 / sizeM];
  for (let octave = 0; octave < 6; octave++) {
    const crest = (1 - Math.abs(2 * noise3(x * scale + octave * 7.3, z * scale, 0, seed + octave) - 1)) ** 2 * weight;
    sum += share * crest;
    share *= 0.46;
    weight = Math.min(1, crest * 1.6);
    scale *= 2.07;
  }
  return sum;
}

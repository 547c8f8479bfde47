import { GameRandom } from "../../kit/gameRandom";

/** Smooth noise: `n` values from −1 to 1 that wrap around, so that the last one leads over to the first. */
export function periodicNoise(n: number, seed: number, cells: number, octaves: number, persistence = 0.5): number[] {
  const random = new GameRandom(seed);
  const samples = Array.from({ length: n }, () => 0);
  let amplitude = 1;
  let total = 0;
  for (let octave = 0; octave < octaves; octave++) {
    const count = Math.max(1, Math.round(cells * 2 ** octave));
    const lattice = Array.from({ length: count }, () => random.range(-1, 1));
    for (let i = 0; i < n; i++) {
      const at = (i / n) * count;
      const cell = Math.floor(at);
      const weight = (1 - Math.cos(Math.PI * (at - cell))) / 2;
      samples[i] += amplitude * (lattice[cell % count] * (1 - weight) + lattice[(cell + 1) % count] * weight);
    }
    total += amplitude;
    amplitude *= persistence;
  }
  return samples.map((value) => value / total);
}

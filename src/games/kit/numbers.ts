import { clamp, finiteOr, fract } from "../../core/numbers";

/** Moves the middle of a box so that all of it stays within 0 and `limit`. A box that is too wide is centred. */
export function clampCentre(x: number, width: number, limit: number, margin: number): number {
  const half = width / 2 + margin;
  return 2 * half >= limit ? limit / 2 : clamp(x, half, limit - half);
}

export function moveToward(current: number, target: number, rate: number, dt: number): number {
  const step = rate * dt;
  return Math.abs(target - current) <= step ? target : current + Math.sign(target - current) * step;
}

/** Interpolates between the points of a list sorted by x. Beyond its ends, the outermost y counts. */
export function interpolateTable(table: readonly (readonly [x: number, y: number])[], x: number): number {
  let next = 0;
  while (next < table.length && x >= table[next][0]) next++;
  if (next === 0) return table[0][1];
  if (next === table.length) return table[next - 1][1];
  // Read by index, because destructuring would leave garbage: games call this in every step.
  const from = table[next - 1];
  const to = table[next];
  return from[1] + ((to[1] - from[1]) * (x - from[0])) / (to[0] - from[0]);
}

/** A random-looking number from 0 to 1, always the same for `x`. */
export const hash01 = (x: number): number => fract(Math.sin(127.1 * x + 311.7) * 43758.5453);

export const frameDeltaS = (nowMs: number, lastMs: number, limitS = 0.1): number =>
  clamp(finiteOr((nowMs - lastMs) / 1000, 0), 0, limitS);

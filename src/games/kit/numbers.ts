import { clamp, finiteOr, fract } from "../../core/numbers";

/** Where the middle of a box goes so that it stays within 0 and `limit`; right between them when it is too wide. */
export function clampCentre(x: number, width: number, limit: number, margin: number): number {
  const half = width / 2 + margin;
  return 2 * half >= limit ? limit / 2 : clamp(x, half, limit - half);
}

export function moveToward(current: number, target: number, rate: number, dt: number): number {
  const step = rate * dt;
  return Math.abs(target - current) <= step ? target : current + Math.sign(target - current) * step;
}

/** Between the points of a list sorted by x; beyond its ends, the last y. */
export function interpolateTable(table: readonly (readonly [x: number, y: number])[], x: number): number {
  let next = 0;
  while (next < table.length && x >= table[next][0]) next++;
  if (next === 0) return table[0][1];
  if (next === table.length) return table[next - 1][1];
  // Taken apart by index: games ask in every step, and patterns would leave garbage.
  const from = table[next - 1];
  const to = table[next];
  return from[1] + ((to[1] - from[1]) * (x - from[0])) / (to[0] - from[0]);
}

/** A number from 0 to 1 that belongs to `x`. */
export const hash01 = (x: number): number => fract(Math.sin(127.1 * x + 311.7) * 43758.5453);

export const frameDeltaS = (nowMs: number, lastMs: number, limitS = 0.1): number =>
  clamp(finiteOr((nowMs - lastMs) / 1000, 0), 0, limitS);

import type { BodyFrame } from "./riderBodyModel";

/**
 * Maps a value from one rising row of numbers to another, in straight pieces. Beyond the ends, the first or the last
 * piece goes on.
 */
export function mapRow(from: readonly number[], to: readonly number[], value: number): number {
  const at = from.findIndex((end, i) => i > 0 && value <= end);
  const end = at < 0 ? from.length - 1 : at;
  return to[end - 1] + ((value - from[end - 1]) * (to[end] - to[end - 1])) / (from[end] - from[end - 1]);
}

/** Turns a model's places, three numbers each, into those of the fixed figure, or back. */
export function mapCanonical(
  { xs, xm, ys, ym, dz }: BodyFrame,
  places: ArrayLike<number>,
  toCanonical: boolean,
): Float32Array {
  const [fromX, toX, fromY, toY, ahead] = toCanonical
    ? ([xs, xm, ys, ym, -dz] as const)
    : ([xm, xs, ym, ys, dz] as const);
  return Float32Array.from(places, (value, i) => {
    if (i % 3 === 0) return Math.sign(value) * mapRow(fromX, toX, Math.abs(value));
    return i % 3 === 1 ? mapRow(fromY, toY, value) : value + ahead;
  });
}

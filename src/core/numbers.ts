/** Not below `min`, then not above `max`, which wins when the two cross. */
export function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(min, value), max);
}

/** The nearest multiple of `step`, halves towards positive infinity: −2.5 becomes −2. Never −0. */
export function roundTo(value: number, step = 1): number {
  // Dividing by a whole number keeps decimals clean: 3 / 10 is 0.3, 3 * 0.1 is not.
  const perUnit = 1 / step;
  const rounded = Number.isInteger(perUnit) ? Math.round(value * perUnit) / perUnit : Math.round(value / step) * step;
  return rounded + 0;
}

/** What is left of a number above the whole number below it, as in shading languages: −0.25 gives 0.75. */
export function fract(value: number): number {
  return value - Math.floor(value);
}

/** Anything but a finite number, a text of digits included, gives `otherwise`. */
export function finiteOr(value: unknown, otherwise: number): number {
  return Number.isFinite(value) ? (value as number) : otherwise;
}

/** Radians from one leaf, seed or branch to the next: however many follow, they never stand in rows. */
export const goldenAngle = 2.39996;

/** Limits `value` to the range from `min` to `max`. If the two cross, `max` wins. */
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

/** Fractional part as in shading languages: −0.25 gives 0.75. */
export function fract(value: number): number {
  return value - Math.floor(value);
}

/** Returns `value` if it is a finite number, else `otherwise`. A string of digits is no number. */
export function finiteOr(value: unknown, otherwise: number): number {
  return Number.isFinite(value) ? (value as number) : otherwise;
}

/**
 * The golden angle in radians. When each leaf, seed or branch is turned by it from the one before, they never line up
 * in rows.
 */
export const goldenAngle = 2.39996;

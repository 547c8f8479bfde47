import { lerp, smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { RoutePath, Span } from "../../records";
import type { LinkShape } from "./linkLine";

/** Steepest rise per metre: of a link on average, and of a climb at any place. */
const steepestMean = 0.045;
const steepestClimb = 0.066;

/**
 * Makes the function for the altitude along a link, which leads from the main road's own grade at each end into an even
 * one. Undefined when that would be too steep.
 */
export function baseProfile(
  route: RoutePath,
  k: number,
  j: number,
  len: number,
): ((alongM: number) => number) | undefined {
  const [a0, a1] = [route.alts[k], route.alts[j]];
  const [g0, g1] = [route.grades[k] / 100, route.grades[j] / 100];
  const blend = Math.min(150, len / 3);
  const mean = (a1 - a0 - ((g0 + g1) * blend) / 2) / (len - blend);
  if (Math.abs(mean) > steepestMean) return undefined;
  const ramp = (x: number) => (x < blend ? x - (x * x) / (2 * blend) : blend / 2);
  return (x) => a0 + ((g1 - mean) * blend) / 2 + mean * x + (g0 - mean) * ramp(x) - (g1 - mean) * ramp(len - x);
}

/**
 * Altitudes of a climb: the base profile is drawn towards the land between `x0` and `x1`, as far as bicycles get up.
 */
export function terrainProfile(
  { xs, zs, len }: LinkShape,
  base: (alongM: number) => number,
  [x0, x1]: Span,
  heightAt: (x: number, z: number) => number,
): Float64Array {
  const last = xs.length - 1;
  const spacing = len / last;
  const stride = Math.max(1, Math.round(20 / spacing));
  const offsets = new Float64Array(last + 1);
  for (let to = 0, from = 0; from < last || to === 0; from = to, to = Math.min(last, to + stride)) {
    offsets[to] = heightAt(xs[to], zs[to]) - base(to * spacing);
    for (let k = from + 1; k < to; k++) offsets[k] = lerp(offsets[from], offsets[to], (k - from) / (to - from));
  }
  const wide = Math.max(1, Math.round(120 / spacing));
  const smooth = boxFilter(boxFilter(offsets, wide), wide);
  const fade = Math.min(260, (x1 - x0) / 3);
  const [start, end] = [base(0), base(len)];

  const alts = smooth.map((offset, k) => {
    const x = k * spacing;
    const wanted = base(x) + offset * smoothStep(x0, x0 + fade, x) * smoothStep(x1, x1 - fade, x);
    const [climbed, left] = [steepestClimb * x, steepestClimb * (len - x)];
    return clamp(wanted, Math.max(start - climbed, end - left), Math.min(start + climbed, end + left));
  });
  for (let k = 1; k <= last; k++) alts[k] = Math.min(alts[k], alts[k - 1] + steepestClimb * spacing);
  for (let k = last - 1; k >= 0; k--) alts[k] = Math.min(alts[k], alts[k + 1] + steepestClimb * spacing);
  const narrow = Math.max(1, Math.round(50 / spacing));
  return boxFilter(boxFilter(alts, narrow), narrow);
}

/** Replaces each value by a mean with up to `half` values on both sides, as many on each. */
export function boxFilter(values: Float64Array, half: number): Float64Array {
  const sums = new Float64Array(values.length + 1);
  values.forEach((value, k) => {
    sums[k + 1] = sums[k] + value;
  });
  return values.map((_, k) => {
    const reach = Math.min(half, k, values.length - 1 - k);
    return (sums[k + reach + 1] - sums[k - reach]) / (2 * reach + 1);
  });
}

/** Metres that a list of altitudes climbs in all. */
export function totalAscent(alts: Float64Array): number {
  return alts.reduce((sum, alt, k) => sum + (k > 0 ? Math.max(0, alt - alts[k - 1]) : 0), 0);
}

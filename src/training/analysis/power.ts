import { roundTo } from "../../core/numbers";

/** Durations in seconds at which the best powers of rides are compared. */
export const bestDurations = [
  1, 2, 5, 10, 15, 20, 30, 45, 60, 120, 180, 300, 480, 600, 900, 1200, 1800, 2400, 3600,
] as const;
/** The few durations that are worth a headline. */
export const headlineDurations = [5, 60, 300, 1200] as const;

/** Watts by duration in seconds; null where the ride was shorter. */
export type BestPowers = Readonly<Record<number, number | null>>;

export function meanOf(values: readonly number[]): number {
  let sum = 0;
  for (const value of values) sum += value;
  return values.length > 0 ? sum / values.length : 0;
}

/** The highest mean over `count` values in a row, null when there are fewer. */
export function bestMean(values: readonly number[], count: number): number | null {
  if (!(count > 0) || values.length < count) return null;
  let sum = 0;
  for (let i = 0; i < count; i++) sum += values[i];
  let highest = sum;
  for (let i = count; i < values.length; i++) {
    sum += values[i] - values[i - count];
    if (sum > highest) highest = sum;
  }
  return highest / count;
}

export function bestPowers(watts: readonly number[]): BestPowers {
  return Object.fromEntries(
    bestDurations.map((durationS) => {
      const mean = bestMean(watts, durationS);
      return [durationS, mean === null ? null : roundTo(mean)];
    }),
  );
}

/** Each value's mean with the `count - 1` before it; the first ones have fewer. */
export function movingMean(values: readonly number[], count: number): number[] {
  let sum = 0;
  return values.map((value, i) => {
    sum += value - (i >= count ? values[i - count] : 0);
    return sum / Math.min(i + 1, count);
  });
}

const windowS = 30;

/**
 * Normalised power: the steady power that would have been as hard as the ride. Peaks count more than in the mean. Takes
 * watts one second apart.
 */
export function normalizedPower(watts: readonly number[]): number {
  if (watts.length < windowS) return meanOf(watts);
  let sum = 0;
  let fourths = 0;
  for (let i = 0; i < watts.length; i++) {
    sum += watts[i];
    if (i >= windowS) sum -= watts[i - windowS];
    if (i >= windowS - 1) fourths += (sum / windowS) ** 4;
  }
  return (fourths / (watts.length - windowS + 1)) ** 0.25;
}

/** Training stress score (TSS). One hour at the FTP is 100. */
export function trainingStress(durationS: number, np: number, ftpW: number): number {
  return ftpW > 0 ? (durationS / 3600) * (np / ftpW) ** 2 * 100 : 0;
}

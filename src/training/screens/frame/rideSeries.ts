import type { RideSample } from "../../records";

/** Shortest span of the charts of a running ride, in seconds. */
export const chartSpanS = 300;
/** Seconds that a chart shows of a longer ride: the latest ones. */
export const recentS = 600;

/** Adds nulls up to `count` values, so that a short ride stays on the left of its chart. */
export function padSeries<T>(values: readonly T[], count: number): (T | null)[] {
  return [...values, ...Array<null>(Math.max(0, count - values.length)).fill(null)];
}

/** Returns the last ten minutes for charts. */
export function recentSeries(samples: readonly RideSample[]): {
  powerW: (number | null)[];
  heartRateBpm: (number | null)[];
} {
  const recent = samples.slice(-recentS);
  return {
    powerW: padSeries(
      recent.map(({ powerW }) => powerW),
      chartSpanS,
    ),
    heartRateBpm: padSeries(
      recent.map(({ heartRateBpm }) => heartRateBpm),
      chartSpanS,
    ),
  };
}

/** The targets that belong to `recentSeries`. */
export const recentTargets = (targets: readonly (number | null)[]): (number | null)[] =>
  padSeries(targets.slice(-recentS), chartSpanS);

/** Returns the distance of a ride, without what was rolled during pauses. */
export const recordedDistanceM = (samples: readonly RideSample[]): number => samples.at(-1)?.distanceM ?? 0;

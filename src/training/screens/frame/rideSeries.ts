import type { RideSample } from "../../records";

/** Every chart of a running ride spans at least this long. */
export const chartSpanS = 300;
/** What a chart shows of a longer ride. */
export const recentS = 600;

/** Filled up with nulls, so that what was ridden stays on the left. */
export function padSeries<T>(values: readonly T[], count: number): (T | null)[] {
  return [...values, ...Array<null>(Math.max(0, count - values.length)).fill(null)];
}

/** The last ten minutes. */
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

/** Without what was rolled during pauses. */
export const recordedDistanceM = (samples: readonly RideSample[]): number => samples.at(-1)?.distanceM ?? 0;

import { bestDurations, type BestPowers } from "../analysis/power";
import { chartHeightUnits, chartWidthUnits } from "./series";

/** Where the curve of best powers has its grid and its labels, in seconds. */
export const curveGridS = [1, 5, 15, 30, 60, 300, 1200, 3600] as const;

/** Returns the place of a duration on a logarithmic axis, from one second on the left to an hour on the right. */
export const logTimeX = (seconds: number): number => (Math.log(seconds) / Math.log(3600)) * chartWidthUnits;

export function curvePath(watts: BestPowers, hi: number): string {
  return bestDurations
    .flatMap((durationS) => {
      const powerW = watts[durationS];
      return typeof powerW === "number"
        ? [`${logTimeX(durationS).toFixed(1)} ${(chartHeightUnits - (powerW / hi) * chartHeightUnits).toFixed(1)}`]
        : [];
    })
    .map((point, i) => (i === 0 ? "M" : "L") + point)
    .join("");
}

/** The duration that stands nearest to a place on the axis; of two equally near ones the shorter. */
export function durationAt(x: number): number {
  return bestDurations.reduce<number>(
    (nearest, durationS) => (Math.abs(logTimeX(durationS) - x) < Math.abs(logTimeX(nearest) - x) ? durationS : nearest),
    bestDurations[0],
  );
}

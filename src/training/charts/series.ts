import { meanOf } from "../analysis/power";

/** One value per second or day; null where nothing was measured. */
export type Series = readonly (number | null)[];

/** All charts are drawn this high and stretched to their place. */
export const chartHeightUnits = 100;
export const chartWidthUnits = 1000;

export const knownValues = (series: Series): number[] => series.filter((value): value is number => value !== null);

/** At most `count` values, each the mean of its part. */
export function downsampleMean(series: Series, count: number): (number | null)[] {
  if (series.length <= count) return [...series];
  return Array.from({ length: count }, (_, i) => {
    const known = knownValues(
      series.slice(Math.floor((i * series.length) / count), Math.floor(((i + 1) * series.length) / count)),
    );
    return known.length > 0 ? meanOf(known) : null;
  });
}

/** Each value's mean with its neighbours, `radius` on either side. */
export function smoothSeries(series: readonly number[], radius: number): number[] {
  return series.map((_, i) => meanOf(series.slice(Math.max(0, i - radius), i + radius + 1)));
}

/** Returns the paths of the line and of the area below it. Both break off where values are missing. */
export function seriesPaths(
  series: Series,
  lo: number,
  hi: number,
  width = chartWidthUnits,
): { line: string; area: string } {
  let [line, area] = ["", ""];
  let lastX: string | undefined;
  const land = () => {
    if (lastX !== undefined) area += `L${lastX} ${chartHeightUnits}Z`;
  };
  series.forEach((value, i) => {
    if (value === null) {
      land();
      lastX = undefined;
      return;
    }
    const x = (series.length > 1 ? (i / (series.length - 1)) * width : 0).toFixed(1);
    const y = heightOf(value, lo, hi).toFixed(1);
    line += `${lastX === undefined ? "M" : "L"}${x} ${y}`;
    area += lastX === undefined ? `M${x} ${chartHeightUnits}L${x} ${y}` : `L${x} ${y}`;
    lastX = x;
  });
  land();
  return { line, area };
}

/** Returns the y coordinate of a value, counted from the top as everywhere in an SVG. */
export const heightOf = (value: number, lo: number, hi: number): number =>
  chartHeightUnits - ((value - lo) / (hi - lo || 1)) * chartHeightUnits;

export type Point = readonly [x: number, y: number];
const at = ([x, y]: Point) => `${x.toFixed(1)} ${y.toFixed(1)}`;

/** A curve through all points without corners. */
export function smoothPath(points: readonly Point[]): string {
  return points
    .map((point, i) => {
      if (i === 0) return `M${at(point)}`;
      const from = points[i - 1];
      const before = points[i - 2] ?? from;
      const after = points[i + 1] ?? point;
      const leave: Point = [from[0] + (point[0] - before[0]) / 6, from[1] + (point[1] - before[1]) / 6];
      const arrive: Point = [point[0] - (after[0] - from[0]) / 6, point[1] - (after[1] - from[1]) / 6];
      return `C${at(leave)} ${at(arrive)} ${at(point)}`;
    })
    .join("");
}

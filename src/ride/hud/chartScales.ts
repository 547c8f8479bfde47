import { clamp } from "../../core/numbers";
import { hrZoneBounds, powerZoneBounds } from "../../training/analysis/zones";
import type { HrSettings } from "../../training/analysis/hrSettings";

export interface ZoneBand {
  low: number;
  high: number;
  tone: number;
}
export interface ChartScale {
  low: number;
  high: number;
  bands: readonly ZoneBand[];
  /** Value that a dashed line marks across the chart, null for none. */
  reference: number | null;
}

type Values = readonly (number | null)[];
const highest = (values: Values, from: number): number =>
  values.reduce<number>((most, value) => Math.max(most, value ?? -Infinity), from);
const roundedUp = (value: number, step: number) => Math.ceil(value / step) * step;

export function powerScale(values: Values, ftpW: number): ChartScale {
  const high = roundedUp(Math.max(ftpW > 0 ? 1.25 * ftpW : 300, 1.06 * highest(values, 0), 50), 50);
  const bounds = powerZoneBounds.map((share) => share * ftpW);
  return { low: 0, high, bands: ftpW > 0 ? zoneBands(bounds, 0, high, 0) : [], reference: ftpW > 0 ? ftpW : null };
}

export function pulseScale(values: Values, { maxHr, restHr }: HrSettings): ChartScale {
  const lowest = -highest(
    values.map((value) => (value === null ? null : -value)),
    -Infinity,
  );
  const low = Math.max(0, Math.floor(Math.min(restHr, lowest - 5) / 10) * 10);
  const high = Math.max(low + 20, roundedUp(Math.max(maxHr, highest(values, 0) + 3), 10));
  return {
    low,
    high,
    bands: zoneBands(
      hrZoneBounds.map((share) => share * maxHr),
      low,
      high,
      1,
    ),
    reference: null,
  };
}

/** Cuts the zones to the part that the scale shows. */
function zoneBands(bounds: readonly number[], low: number, high: number, firstTone: number): ZoneBand[] {
  const edges = [low, ...bounds, high];
  return edges
    .slice(1)
    .map((edge, i) => ({
      low: i === 0 ? low : Math.max(low, edges[i]),
      high: i === bounds.length ? high : Math.min(high, edge),
      tone: firstTone + i,
    }))
    .filter((band) => band.high > band.low);
}

export const plotWidth = 600;
export const plotHeight = 100;

export const plotY = (value: number, { low, high }: Pick<ChartScale, "low" | "high">): number =>
  plotHeight - clamp((value - low) / (high - low || 1), 0, 1) * plotHeight;

/** Seconds that the plot shows: it grows minute by minute, up to `windowS`. */
export const plotSpanS = (entries: number, windowS: number): number =>
  Math.min(windowS, Math.max(60, roundedUp(entries, 60)));

/** How far the plot moves in a second. */
export const plotStep = (spanS: number): number => plotWidth / Math.max(1, spanS - 1);

/**
 * Draws a series as SVG paths. The newest value stands at the right edge; where none was measured, the line is broken.
 */
export function seriesPaths(values: Values, spanS: number, scale: ChartScale): { line: string; area: string } {
  const step = plotStep(spanS);
  let line = "";
  let area = "";
  let run: string[] = [];
  let startX = "";
  const close = (endX: string) => {
    if (run.length === 0) return;
    const points = run.join("L");
    line += `M${points}`;
    area += `M${startX} ${plotHeight}L${points}L${endX} ${plotHeight}Z`;
    run = [];
  };
  let x = "";
  values.forEach((value, j) => {
    if (value === null) return close(x);
    x = (plotWidth - (values.length - 1 - j) * step).toFixed(1);
    if (run.length === 0) startX = x;
    run.push(`${x} ${plotY(value, scale).toFixed(1)}`);
  });
  close(x);
  return { line, area };
}

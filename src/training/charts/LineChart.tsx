import { memo, useMemo } from "react";
import { formatNumber } from "../../i18n/format";
import { niceAxis } from "./axis";
import {
  chartHeightUnits,
  chartWidthUnits,
  downsampleMean,
  heightOf,
  knownValues,
  seriesPaths,
  type Series,
} from "./series";
import "./charts.css";

/** Names of the things that charts show. Each has its own colour in the theme. */
export type SeriesName = "power" | "heart" | "cadence" | "altitude" | "best" | "fitness" | "fatigue" | "form";

interface Props {
  values: Series;
  target?: Series;
  /** Greatest number of points to draw, however long the ride. */
  points?: number;
  min?: number;
  max?: number;
  series: SeriesName;
  /** Whether to write round numbers beside the chart, each at its line. */
  scaled?: boolean;
}

const noTarget: Series = [];

export const LineChart = memo(function LineChart({
  values,
  target = noTarget,
  points = 400,
  min,
  max,
  series,
  scaled,
}: Props) {
  const { line, area, targetLine, lo, hi, top } = useMemo(() => {
    const drawn = [values, target].map((each) => downsampleMean(each, points));
    const known = drawn.flatMap(knownValues);
    const lo = min ?? (known.length > 0 ? Math.min(...known) : 0);
    const top = max ?? (known.length > 0 ? Math.max(...known) : 1);
    const hi = top <= lo ? lo + 1 : top + 0.06 * (top - lo);
    return { lo, hi, top, ...seriesPaths(drawn[0], lo, hi), targetLine: seriesPaths(drawn[1], lo, hi).line };
  }, [values, target, points, min, max]);
  const round = scaled
    ? niceAxis(lo, hi, 3).ticks.filter((tick) => Number.isInteger(tick) && tick >= lo && tick <= top)
    : [];
  const lines = round.length > 0 ? round.map((mark) => heightOf(mark, lo, hi)) : [chartHeightUnits / 2];
  const drawing = (
    <svg
      className={`chart-drawing series-${series}`}
      viewBox={`0 0 ${chartWidthUnits} ${chartHeightUnits}`}
      preserveAspectRatio="none"
      aria-hidden="true"
    >
      <path className="grid" d={lines.map((y) => `M0 ${y.toFixed(1)}H${chartWidthUnits}`).join("")} />
      <path className="area" d={area} />
      <path className="curve" d={line} />
      {targetLine && <path className="target" d={targetLine} />}
    </svg>
  );
  if (!scaled) return drawing;
  const marks = round.length > 0 ? round : [lo];
  return (
    <>
      {drawing}
      <span className="chart-scale" aria-hidden="true">
        {marks.map((mark) => (
          <i key={mark} style={{ top: `${heightOf(mark, lo, hi)}%` }}>
            {formatNumber(mark)}
          </i>
        ))}
      </span>
    </>
  );
});

import { useMemo } from "react";
import { roundTo } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import { formatShortDate } from "../analysis/rideTexts";
import type { LoadDay } from "../analysis/trainingLoad";
import { XAxis, YAxis } from "./Axes";
import { niceAxis } from "./axis";
import type { SeriesName } from "./LineChart";
import { chartHeightUnits, chartWidthUnits, heightOf, smoothPath, smoothSeries } from "./series";

const sixths = Array.from({ length: 7 }, (_, i) => i / 6);

/** Fitness, fatigue and form over the days, and what each day asked for. */
export function FitnessChart({ days }: { days: readonly LoadDay[] }) {
  const { axis, curves, bars, mostTss } = useMemo(() => drawingOf(days), [days]);
  const today = days.at(-1);
  if (days.length < 2 || !today) return null;
  const zero = heightOf(0, axis.lo, axis.hi).toFixed(1);
  return (
    <figure className="chart" aria-label={translate("Fitness-Verlauf")}>
      <figcaption className="chart-head">
        <Legend series="fitness" name="Fitness" value={today.ctl} note="Schnitt 6 Wochen" />
        <Legend series="fatigue" name="Ermüdung" value={today.atl} note="Schnitt 7 Tage" />
        <Legend series="form" name="Form" value={today.tsb} note={today.tsb >= 0 ? "eher ausgeruht" : "eher müde"} />
      </figcaption>
      <div className="chart-frame">
        <YAxis {...axis} />
        <div className="chart-plot tall">
          <svg
            className="chart-drawing"
            viewBox={`0 0 ${chartWidthUnits} ${chartHeightUnits}`}
            preserveAspectRatio="none"
            aria-hidden="true"
          >
            <path
              className="grid"
              d={axis.ticks
                .map((tick) => `M0 ${heightOf(tick, axis.lo, axis.hi).toFixed(1)}H${chartWidthUnits}`)
                .join("")}
            />
            <path className="grid zero" d={`M0 ${zero}H${chartWidthUnits}`} />
            <path className="bars" d={bars} />
            <path className="area series-form" d={`${curves.tsb}V${zero}H0Z`} />
            <path className="curve series-form" d={curves.tsb} />
            <path className="curve soft series-fatigue" d={curves.atl} />
            <path className="curve thick series-fitness" d={curves.ctl} />
          </svg>
        </div>
        <XAxis
          even
          positions={sixths}
          labels={sixths.map((share) => formatShortDate(days[roundTo(share * (days.length - 1))].day))}
        />
      </div>
      {/* The grey bars have a scale of their own, so the numbers on the left don't apply to them. */}
      <p className="note">
        {translate("Graue Balken: Belastung je Tag")}
        {mostTss > 0 && ` · ${translateFormat("max {n}", { n: formatNumber(mostTss) })}`}
      </p>
    </figure>
  );
}

function Legend({ series, name, value, note }: { series: SeriesName; name: TextKey; value: number; note: TextKey }) {
  return (
    <span className={`chart-name series-${series}`}>
      <span>
        {translate(name)} <b>{formatNumber(value)}</b> <small>{translate(note)}</small>
      </span>
    </span>
  );
}

function drawingOf(days: readonly LoadDay[]) {
  const ctl = days.map((day) => day.ctl);
  const atl = smoothSeries(
    days.map((day) => day.atl),
    1,
  );
  const tsb = smoothSeries(
    days.map((day) => day.tsb),
    1,
  );
  const axis = niceAxis(
    days.reduce((least, day) => Math.min(least, day.tsb), 0),
    days.reduce((most, day) => Math.max(most, day.ctl, day.atl), 10),
    4,
  );
  const xAt = (i: number) => (i / Math.max(1, days.length - 1)) * chartWidthUnits;
  const curve = (values: readonly number[]) =>
    smoothPath(values.map((value, i) => [xAt(i), heightOf(value, axis.lo, axis.hi)]));
  const mostTss = days.reduce((most, { tss }) => Math.max(most, tss), 0);
  const barWidth = (0.7 * chartWidthUnits) / Math.max(1, days.length);
  const bars = days
    .map(({ tss }, i) =>
      tss > 0
        ? `M${(xAt(i) - barWidth / 2).toFixed(1)} ${chartHeightUnits}v${((-tss / Math.max(1, mostTss)) * 0.3 * chartHeightUnits).toFixed(1)}h${barWidth.toFixed(1)}V${chartHeightUnits}Z`
        : "",
    )
    .join("");
  return { axis, bars, mostTss, curves: { ctl: curve(ctl), atl: curve(atl), tsb: curve(tsb) } };
}

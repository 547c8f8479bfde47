import { useMemo, useRef, useState, type PointerEvent } from "react";
import { clamp, roundTo } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translateFormat } from "../../i18n/translate";
import { meanOf } from "../analysis/power";
import { formatDuration, numberOrDash } from "../analysis/rideTexts";
import { XAxis } from "./Axes";
import { LineChart, type SeriesName } from "./LineChart";
import { knownValues, type Series } from "./series";

export interface PanelSeries {
  label: string;
  /** One value per second. */
  values: Series;
  series: SeriesName;
  unit: string;
  digits?: number;
  min?: number;
  /** Mean to show when not every value counts, null when none does. Left out, it is worked out from `values`. */
  mean?: number | null;
}

const quarters = [0, 0.25, 0.5, 0.75, 1];

/** The course of a ride, one panel below the other. A pointer reads all of them at one moment. */
export function SeriesPanels({ list, durationS }: { list: readonly PanelSeries[]; durationS: number }) {
  const first = useRef<HTMLDivElement>(null);
  const [share, setShare] = useState<number | null>(null);
  const point = ({ clientX }: PointerEvent) => {
    const plot = first.current?.getBoundingClientRect();
    if (plot && plot.width > 0) setShare(clamp((clientX - plot.left) / plot.width, 0, 1));
  };
  const count = list[0]?.values.length ?? 0;
  const index = share === null || count === 0 ? null : Math.min(count - 1, roundTo(share * (count - 1)));
  return (
    <div className="chart-panels" onPointerMove={point} onPointerDown={point} onPointerLeave={() => setShare(null)}>
      {list.map((each, i) => (
        <section key={each.label}>
          <header className={`chart-head series-${each.series}`}>
            <span className="chart-name">{each.label}</span>
            <PanelValue {...each} index={index} />
          </header>
          <div className="chart-plot" ref={i === 0 ? first : undefined}>
            <LineChart values={each.values} series={each.series} min={each.min} scaled />
            {share !== null && <i className="chart-cursor" style={{ left: `${share * 100}%` }} />}
          </div>
        </section>
      ))}
      <XAxis even positions={quarters} labels={quarters.map((quarter) => formatDuration(quarter * durationS))} />
    </div>
  );
}

function PanelValue({ values, unit, digits = 0, mean, index }: PanelSeries & { index: number | null }) {
  const summary = useMemo(() => {
    const known = knownValues(values);
    return known.length > 0 && mean !== null
      ? { mean: mean ?? meanOf(known), most: known.reduce((most, value) => Math.max(most, value)) }
      : null;
  }, [values, mean]);
  const text = (value: number) => formatNumber(value, digits);
  if (index !== null) {
    return (
      <span className="chart-value">{`${formatDuration(index)}\u2002${numberOrDash(values[index] ?? null, digits)} ${unit}`}</span>
    );
  }
  if (!summary) return <span className="chart-value">-</span>;
  return (
    <span className="chart-value">
      {translateFormat("Ø {n}", { n: text(summary.mean) })} · {translateFormat("max {n}", { n: text(summary.most) })}{" "}
      {unit}
    </span>
  );
}

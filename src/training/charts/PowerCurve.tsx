import { useState, type PointerEvent } from "react";
import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { bestDurations, type BestPowers } from "../analysis/power";
import type { PersonalBests } from "../analysis/powerCurves";
import { durationLabel, numberOrDash } from "../analysis/rideTexts";
import { XAxis, YAxis } from "./Axes";
import { niceAxis } from "./axis";
import { curveGridS, curvePath, durationAt, logTimeX } from "./powerCurvePath";
import { chartHeightUnits, chartWidthUnits, heightOf } from "./series";

interface Props {
  watts: BestPowers;
  /** Personal bests, drawn as a second curve. */
  bests?: PersonalBests | null;
  /** Name of the first curve, "this ride" unless given. */
  label?: string;
}

/** Chart of the best power of a ride or a rider for each duration. */
export function PowerCurve({ watts, bests, label = translate("Diese Fahrt") }: Props) {
  const [chosen, setChosen] = useState<number | null>(null);
  const point = ({ currentTarget, clientX }: PointerEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect();
    if (width > 0) setChosen(durationAt(((clientX - left) / width) * chartWidthUnits));
  };
  const bestWatts: BestPowers = Object.fromEntries(
    bestDurations.map((durationS) => [durationS, bests?.[durationS]?.watts ?? null]),
  );
  const highest = Math.max(
    1,
    ...bestDurations.map((durationS) => Math.max(watts[durationS] ?? 0, bestWatts[durationS] ?? 0)),
  );
  const axis = niceAxis(0, highest * 1.04, 4);
  return (
    <figure className="chart" aria-label={translate("Leistungskurve")}>
      <figcaption className="chart-head">
        <span className="chart-name series-power">{label}</span>
        {bests && <span className="chart-name series-best">{translate("Bestwerte")}</span>}
        <span className="chart-value">{readOut(chosen ?? 300)}</span>
      </figcaption>
      <div className="chart-frame">
        <YAxis {...axis} />
        <div className="chart-plot" onPointerMove={point} onPointerDown={point} onPointerLeave={() => setChosen(null)}>
          <svg
            className="chart-drawing"
            viewBox={`0 0 ${chartWidthUnits} ${chartHeightUnits}`}
            preserveAspectRatio="none"
            aria-hidden="true"
          >
            <path
              className="grid"
              d={axis.ticks.map((tick) => `M0 ${heightOf(tick, axis.lo, axis.hi)}H${chartWidthUnits}`).join("")}
            />
            <path
              className="grid soft"
              d={curveGridS.map((durationS) => `M${logTimeX(durationS).toFixed(1)} 0V${chartHeightUnits}`).join("")}
            />
            {bests && <path className="curve series-best" d={curvePath(bestWatts, axis.hi)} />}
            <path className="curve series-power" d={curvePath(watts, axis.hi)} />
          </svg>
          {chosen !== null && (
            <i className="chart-cursor" style={{ left: `${(logTimeX(chosen) / chartWidthUnits) * 100}%` }} />
          )}
        </div>
        <XAxis
          positions={curveGridS.map((durationS) => logTimeX(durationS) / chartWidthUnits)}
          labels={curveGridS.map(durationLabel)}
        />
      </div>
    </figure>
  );

  function readOut(durationS: number): string {
    const [own, best] = [watts[durationS] ?? null, bestWatts[durationS]];
    const text = `${durationLabel(durationS)}: ${numberOrDash(own, 0, " W")}`;
    return best === null ? text : `${text} · ${translate("Bestwert")} ${formatNumber(best)} W`;
  }
}

import { useMemo } from "react";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { hrSettings } from "../../training/analysis/hrSettings";
import { chartWindowsMin, type HudChartPrefs } from "./chartPrefs";
import { type ChartScale, plotSpanS, powerScale, pulseScale } from "./chartScales";
import type { LiveHistory } from "./liveHistory";
import { SeriesPlot } from "./SeriesPlot";

interface Props {
  history: LiveHistory;
  hasPulse: boolean;
  ftpW: number;
  prefs: HudChartPrefs;
  onPrefs: (prefs: HudChartPrefs) => void;
}

/** The last minutes of power and heart rate. */
export function HistoryChart({ history, hasPulse, ftpW, prefs, onPrefs }: Props) {
  const { version } = history;
  const windowS = prefs.min * 60;
  // The history changes in place, so `version` says when the series have to be computed again.
  const power = useMemo(
    () => seriesOf(history.power.last(windowS), version, (values) => powerScale(values, ftpW)),
    [history, version, windowS, ftpW],
  );
  const pulse = useMemo(
    () => (hasPulse ? seriesOf(history.hr.last(windowS), version, (values) => pulseScale(values, hrSettings())) : null),
    [history, version, windowS, hasPulse],
  );
  const spanS = plotSpanS(power.values.length, windowS);
  return (
    <section className="w-panel w-chart" aria-label={translate("Verlauf")}>
      <header>
        <span className="w-label">{translate("Verlauf")}</span>
        <span className="ch-windows" role="group" aria-label={translate("Zeitraum")}>
          {chartWindowsMin.map((min) => (
            <button
              key={min}
              type="button"
              aria-pressed={min === prefs.min}
              onClick={(event) => {
                event.currentTarget.blur();
                onPrefs({ ...prefs, min });
              }}
            >
              {translateFormat("{n} min", { n: min })}
            </button>
          ))}
        </span>
        <button
          type="button"
          className="ch-close"
          aria-label={translate("Verlauf ausblenden")}
          title={translate("Verlauf ausblenden (D)")}
          onClick={() => onPrefs({ ...prefs, on: false })}
        >
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M6 6l12 12M18 6L6 18" />
          </svg>
        </button>
      </header>
      <ChartSeries {...power} unit="W" spanS={spanS} referenceLabel="FTP" />
      {pulse && <ChartSeries {...pulse} unit="bpm" spanS={spanS} />}
      <footer>
        <span>{translateFormat("vor {n} min", { n: Math.round(spanS / 60) })}</span>
        <span>{translate("jetzt")}</span>
      </footer>
    </section>
  );
}

interface Series {
  values: readonly (number | null)[];
  version: number;
  scale: ChartScale;
  mean: number | null;
  most: number | null;
}

function seriesOf(
  values: readonly (number | null)[],
  version: number,
  scaleOf: (values: readonly (number | null)[]) => ChartScale,
): Series {
  const known = values.filter((value) => value !== null);
  const mean = known.length > 0 ? known.reduce((sum, value) => sum + value, 0) / known.length : null;
  return { values, version, scale: scaleOf(values), mean, most: known.length > 0 ? Math.max(...known) : null };
}

function ChartSeries({ mean, most, unit, ...plot }: Series & { unit: string; spanS: number; referenceLabel?: string }) {
  return (
    <div className="ch-series">
      <SeriesPlot {...plot} />
      <p>
        <b>
          {mean === null ? "-" : formatNumber(mean)}
          <small>{unit}</small>
        </b>
        <span>{translate("Schnitt")}</span>
        <span>{most !== null && translateFormat("max {n}", { n: formatNumber(most) })}</span>
      </p>
    </div>
  );
}

export function ChartTab({ onOpen }: { onOpen: () => void }) {
  return (
    <button
      type="button"
      className="w-panel w-chart-tab"
      aria-label={translate("Verlauf einblenden")}
      title={translate("Verlauf einblenden (D)")}
      onClick={onOpen}
    >
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d="M3 17l5-6 4 3 5-8 4 5" />
      </svg>
      {translate("Verlauf")}
    </button>
  );
}

import { useMemo, useState } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { SegmentedControl } from "../../../ui/SegmentedControl";
import { StatValue } from "../../../ui/StatValue";
import { useSettings } from "../../../ui/useSettings";
import { trainingStress } from "../../analysis/power";
import type { PowerCurveEntry } from "../../analysis/powerCurves";
import { formatKm } from "../../analysis/rideTexts";
import { monthlyTotals, trainingLoad, weeklyTotals } from "../../analysis/trainingLoad";
import { FitnessChart } from "../../charts/FitnessChart";
import { WeekBars } from "../../charts/WeekBars";
import type { RideMeta } from "../../records";
import { dayMonthText, hoursText, monthYearText, shortMonthText } from "./historyTexts";

interface Props {
  rides: readonly RideMeta[];
  curves: readonly PowerCurveEntry[];
}

export function PeriodOverview({ rides, curves }: Props) {
  const [nowMs] = useState(Date.now);
  return (
    <div className="history-pair">
      <PeriodCard rides={rides} nowMs={nowMs} />
      <FitnessCard curves={curves} nowMs={nowMs} />
    </div>
  );
}

const shownPeriods = 12;
const weekText = (start: number) => translateFormat("Woche ab {d}", { d: dayMonthText(start) });

/** One week or month in numbers, and the last ones as bars to choose from. */
function PeriodCard({ rides, nowMs }: { rides: readonly RideMeta[]; nowMs: number }) {
  const [period, setPeriod] = useState<"week" | "month">("week");
  // Start of the week or month that the rider has chosen; undefined for the current one.
  const [chosen, setChosen] = useState<number>();
  const isWeek = period === "week";
  const totals = useMemo(
    () => (isWeek ? weeklyTotals : monthlyTotals)(rides, shownPeriods, nowMs),
    [rides, isWeek, nowMs],
  );
  const latest = totals[totals.length - 1];
  const shown = totals.find(({ start }) => start === chosen) ?? latest;
  const name = isWeek ? weekText : monthYearText;
  return (
    <div className="card">
      <div className="row">
        <h3>{shown === latest ? translate(isWeek ? "Diese Woche" : "Dieser Monat") : name(shown.start)}</h3>
        <SegmentedControl
          label={translate("Zeitraum")}
          value={period}
          options={[
            { value: "week", label: translate("Wochen") },
            { value: "month", label: translate("Monate") },
          ]}
          onChange={(next) => {
            setPeriod(next);
            setChosen(undefined);
          }}
        />
      </div>
      <div className="stats">
        <StatValue label={translate("Zeit")} value={hoursText(shown.durationS)} />
        <StatValue label={translate("Strecke")} value={formatKm(shown.distanceM)} unit="km" />
        <StatValue label={translate("Arbeit")} value={formatNumber(shown.workKj)} unit="kJ" />
        <StatValue label={translate("Fahrten")} value={formatNumber(shown.rides)} />
      </div>
      <WeekBars
        items={totals}
        label={isWeek ? dayMonthText : shortMonthText}
        name={name}
        selected={shown.start}
        onSelect={(start) => setChosen(start === latest.start ? undefined : start)}
      />
    </div>
  );
}

function FitnessCard({ curves, nowMs }: { curves: readonly PowerCurveEntry[]; nowMs: number }) {
  const { ftpW: currentFtpW } = useSettings();
  const days = useMemo(
    () =>
      trainingLoad(
        curves.map(({ startedAt, durationS, np, ftpW }) => ({
          startedAt,
          tss: trainingStress(durationS, np, ftpW || currentFtpW),
        })),
        nowMs,
        90,
      ),
    [curves, currentFtpW, nowMs],
  );
  return (
    <div className="card">
      <h3>{translate("Fitness-Verlauf")}</h3>
      <FitnessChart days={days} />
      <p className="note">
        {translate("Form über null heißt ausgeruht, darunter steckt dir die letzte Woche in den Beinen.")}
      </p>
    </div>
  );
}

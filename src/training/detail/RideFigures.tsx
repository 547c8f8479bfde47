import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { StatValue } from "../../ui/StatValue";
import type { RideAnalysis } from "../analysis/rideAnalysis";
import { formatDuration, formatKm, formatKmh, numberOrDash } from "../analysis/rideTexts";
import { ReportStat } from "./ReportStat";

/** Figures of a ride: six large ones, then a list of those that need an explanation. */
export function RideFigures({ analysis, ftpW }: { analysis: RideAnalysis; ftpW: number }) {
  const { decouplingPct } = analysis;
  return (
    <div className="card">
      <div className="stats">
        <StatValue label={translate("Zeit")} value={formatDuration(analysis.durationS)} />
        <StatValue label={translate("Strecke")} value={formatKm(analysis.distanceM)} unit="km" />
        <StatValue label={translate("Ø Leistung")} value={formatNumber(analysis.avgPowerW)} unit="W" />
        <StatValue label={translate("Normierte Leistung")} value={formatNumber(analysis.np)} unit="W" />
        <StatValue label={translate("Arbeit")} value={formatNumber(analysis.workKj)} unit="kJ" />
        <StatValue label={translate("Max. Leistung")} value={formatNumber(analysis.maxPowerW)} unit="W" />
      </div>
      <dl className="report">
        <ReportStat
          label={translate("Belastung")}
          abbreviation="TSS"
          hint={translate("100 entspricht einer Stunde an deiner FTP")}
          value={numberOrDash(analysis.tss)}
        />
        <ReportStat
          label={translate("Intensität")}
          abbreviation="IF"
          hint={translate("Normierte Leistung geteilt durch deine FTP")}
          value={numberOrDash(analysis.intensity, 2)}
        />
        <ReportStat
          label={translate("Gleichmäßigkeit")}
          abbreviation="VI"
          hint={translate("1,00 heißt ganz gleichmäßig gefahren")}
          value={numberOrDash(analysis.vi, 2)}
        />
        <ReportStat label={translate("Ø Puls")} value={numberOrDash(analysis.avgHr)} />
        <ReportStat label={translate("Max. Puls")} value={numberOrDash(analysis.maxHr)} />
        <ReportStat
          label={translate("Effizienz")}
          abbreviation="EF"
          hint={translate("Normierte Leistung je Herzschlag")}
          value={numberOrDash(analysis.ef, 2)}
        />
        <ReportStat
          label={translate("Puls-Drift")}
          hint={translate("Anstieg des Pulses bei gleicher Leistung")}
          value={numberOrDash(decouplingPct, 1, " %")}
        />
        <ReportStat label={translate("Ø Trittfrequenz")} value={numberOrDash(analysis.avgCadence)} />
        <ReportStat label={translate("Höhenmeter")} value={numberOrDash(analysis.ascentM, 0, " m")} />
        <ReportStat label={translate("Ø Tempo")} value={`${formatKmh(analysis.avgSpeedMs)} km/h`} />
        <ReportStat label={translate("Max. Tempo")} value={`${formatKmh(analysis.maxSpeedMs)} km/h`} />
      </dl>
      <p className="note">
        {translateFormat(
          "Berechnet mit deiner FTP von {w} W zum Zeitpunkt der Fahrt. FTP ist die Leistung, die du etwa eine Stunde lang halten kannst.",
          { w: formatNumber(ftpW) },
        )}
        {decouplingPct !== null &&
          decouplingPct >= -5 &&
          ` ${translate(
            decouplingPct < 5
              ? "Puls-Drift unter 5 %: Puls und Leistung blieben gut im Gleichklang."
              : "Puls-Drift über 5 %: der Puls stieg bei gleicher Leistung deutlich an.",
          )}`}
      </p>
    </div>
  );
}

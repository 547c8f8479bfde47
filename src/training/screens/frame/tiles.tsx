import type { ReactNode } from "react";
import { roundTo } from "../../../core/numbers";
import { trainerHub } from "../../../core/trainerHub";
import { formatNumber } from "../../../i18n/format";
import { translate, translateAs, translateFormat } from "../../../i18n/translate";
import { hrSettings } from "../../analysis/hrSettings";
import { formatKm, formatKmh } from "../../analysis/rideTexts";
import { hrZoneIndex, hrZoneName, powerZoneName } from "../../analysis/zones";
import type { RideSample, WorkoutStep } from "../../records";
import { cadenceBand, cadenceStatus } from "../../workouts/steps";
import { Figure } from "./Figure";
import { recordedDistanceM } from "./rideSeries";
import { unbroken } from "./unbroken";

interface MetricProps {
  label: string;
  value: string;
  unit?: string;
  sub?: ReactNode;
  /** `accent`: the rider sets it with the controller. `warn`: out of its band. */
  tone?: "accent" | "warn";
}

export function MetricTile({ label, value, unit, sub, tone }: MetricProps) {
  return (
    <div className={`tr-tile${tone ? ` ${tone}` : ""}`}>
      <span className="label">{label}</span>
      <Figure value={value} unit={unit} />
      {sub !== undefined && <span className="sub">{typeof sub === "string" ? unbroken(sub) : sub}</span>}
    </div>
  );
}

/** The zone's colour, number and name. */
function ZonePill({ zone, name }: { zone: number; name: string }) {
  return (
    <span className={`tr-zone zone-${zone}`}>
      <i />
      {`Z${zone + 1} ${name}`}
    </span>
  );
}

export const PowerZonePill = ({ zone }: { zone: number }) => <ZonePill zone={zone} name={powerZoneName(zone)} />;

export function HrZonePill({ bpm, maxHr }: { bpm: number; maxHr: number }) {
  const zone = hrZoneIndex(bpm, maxHr);
  return <ZonePill zone={zone} name={hrZoneName(zone)} />;
}

export function HeartRateTile({ sub }: { sub?: string }) {
  const bpm = trainerHub.live.heartRateBpm;
  const isKnown = bpm !== null && bpm > 0;
  return (
    <MetricTile
      label={translate("Puls")}
      value={isKnown ? formatNumber(bpm) : "-"}
      unit="bpm"
      sub={isKnown ? <HrZonePill bpm={bpm} maxHr={hrSettings().maxHr} /> : (sub ?? translate("kein Pulsgurt"))}
    />
  );
}

export function CadenceTile({ step }: { step?: WorkoutStep }) {
  const rpm = roundTo(trainerHub.live.cadenceRpm);
  const band = step && cadenceBand(step);
  const status = step ? cadenceStatus(rpm, step) : null;
  const [a, b] = band ?? [];
  const sub = !band
    ? undefined
    : status === "low"
      ? translateFormat("Schneller treten · Ziel {a} bis {b}", { a, b })
      : status === "high"
        ? translateFormat("Langsamer treten · Ziel {a} bis {b}", { a, b })
        : translateFormat("Ziel {a} bis {b}", { a, b });
  return (
    <MetricTile
      label={translate("Trittfrequenz")}
      value={formatNumber(rpm)}
      unit={translate("U/min")}
      sub={sub}
      tone={status === "low" || status === "high" ? "warn" : undefined}
    />
  );
}

export const SpeedTile = () => (
  <MetricTile label={translateAs("Tempo", "speed")} value={formatKmh(trainerHub.live.speedMs)} unit="km/h" />
);

export function DistanceTile({ samples }: { samples: readonly RideSample[] }) {
  return <MetricTile label={translate("Strecke")} value={formatKm(recordedDistanceM(samples))} unit="km" />;
}

export function GradeTile({ gradePct }: { gradePct: number }) {
  return (
    <MetricTile
      label={translate("Steigung")}
      value={formatNumber(gradePct, 1)}
      unit="%"
      sub={translate("▲▼ ändern")}
      tone="accent"
    />
  );
}

export const ftpShareText = (ftpShare: number): string =>
  translateFormat("{p} % der FTP", { p: roundTo(ftpShare * 100) });

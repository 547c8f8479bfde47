import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { headlineDurations, type BestPowers } from "../analysis/power";
import { durationLabel, numberOrDash } from "../analysis/rideTexts";
import { PowerCurve } from "../charts/PowerCurve";
import type { OtherBests } from "./useOtherBests";

interface Props { bests: BestPowers; others: OtherBests | null; newDurations: readonly number[] }

/** What the rider held for how long, beside what they ever held. */
export function RideBests({ bests, others, newDurations }: Props) {
  // Before the second ride there is nothing to compare with.
  const isFirst = !others || Object.values(others.bests).every((best) => best === null);
  return (
    <div className="card">
      <h3>{translate("Leistungskurve")}</h3>
      <PowerCurve watts={bests} bests={isFirst ? null : others.bests} />
      <dl className="best-values">
        {headlineDurations.map((durationS) => {
          const [watts, other] = [bests[durationS], others?.bests[durationS]];
          const isNew = newDurations.includes(durationS);
          return (
            <div key={durationS} className={isNew ? "new" : undefined}>
              <dt>{durationLabel(durationS)}</dt>
              <dd className={watts === null ? "none" : undefined}>{numberOrDash(watts)} W</dd>
              {isNew ? <dd className="about">{translate(others?.elsewhere ? "Neuer Bestwert auf diesem Gerät" : "Neuer Bestwert")}</dd> : other && <dd className="about">{translateFormat("Bestwert {w} W", { w: formatNumber(other.watts) })}</dd>}
            </div>
          );
        })}
      </dl>
    </div>
  );
}

import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { headlineDurations, type BestPowers } from "../analysis/power";
import type { PersonalBests } from "../analysis/powerCurves";
import { durationLabel, numberOrDash } from "../analysis/rideTexts";
import { PowerCurve } from "../charts/PowerCurve";

interface Props {
  bests: BestPowers;
  others: PersonalBests | null;
  newDurations: readonly number[];
}

/** Best powers of a ride, beside the rider's personal bests. */
export function RideBests({ bests, others, newDurations }: Props) {
  // Before the second ride there is nothing to compare with.
  const isFirst = !others || Object.values(others).every((best) => best === null);
  return (
    <div className="card">
      <h3>{translate("Leistungskurve")}</h3>
      <PowerCurve watts={bests} bests={isFirst ? null : others} />
      <dl className="best-values">
        {headlineDurations.map((durationS) => {
          const [watts, other] = [bests[durationS], others?.[durationS]];
          const isNew = newDurations.includes(durationS);
          return (
            <div key={durationS} className={isNew ? "new" : undefined}>
              <dt>{durationLabel(durationS)}</dt>
              <dd className={watts === null ? "none" : undefined}>{numberOrDash(watts)} W</dd>
              {isNew ? (
                <dd className="about">{translate("Neuer Bestwert")}</dd>
              ) : (
                other && (
                  <dd className="about">{translateFormat("Bestwert {w} W", { w: formatNumber(other.watts) })}</dd>
                )
              )}
            </div>
          );
        })}
      </dl>
    </div>
  );
}

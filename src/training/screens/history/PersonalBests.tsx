import { useMemo } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { useSettings } from "../../../ui/useSettings";
import { bestDurations, headlineDurations } from "../../analysis/power";
import { personalBests, type PowerCurveEntry } from "../../analysis/powerCurves";
import { durationLabel, formatKm, formatShortDate } from "../../analysis/rideTexts";
import { PowerCurve } from "../../charts/PowerCurve";
import type { RideMeta } from "../../records";
import { hoursText } from "./historyTexts";

/** Returns the ride with the highest value. Rides come newest first, so of equal ones the newest counts. */
const highest = (rides: readonly RideMeta[], valueOf: (ride: RideMeta) => number) =>
  rides.reduce((best, ride) => (valueOf(ride) > valueOf(best) ? ride : best));

export function PersonalBests({ rides, curves }: { rides: readonly RideMeta[]; curves: readonly PowerCurveEntry[] }) {
  const { riderKg } = useSettings();
  const bests = useMemo(() => personalBests(curves), [curves]);
  const watts = useMemo(
    () => Object.fromEntries(bestDurations.map((durationS) => [durationS, bests[durationS]?.watts ?? null])),
    [bests],
  );
  const longest = highest(rides, ({ durationS }) => durationS);
  const farthest = highest(rides, ({ distanceM }) => distanceM);
  const steepest = highest(rides, ({ ascentM }) => ascentM);
  return (
    <div className="card">
      <h3>{translate("Persönliche Bestwerte")}</h3>
      <div className="history-pair">
        <PowerCurve watts={watts} label={translate("Bestwerte")} />
        <div className="best-lists">
          <dl className="best-values">
            {headlineDurations.map((durationS) => {
              const best = bests[durationS];
              return (
                <div key={durationS}>
                  <dt>{durationLabel(durationS)}</dt>
                  <dd>{best ? formatNumber(best.watts) : "-"} W</dd>
                  {best && (
                    <dd className="about">
                      {formatNumber(best.watts / riderKg, 1)} W/kg · {formatShortDate(best.startedAt)}
                    </dd>
                  )}
                </div>
              );
            })}
          </dl>
          <h4>{translate("Rekorde")}</h4>
          <dl className="records">
            <div>
              <dt>{translate("Längste Fahrt")}</dt>
              <dd>{hoursText(longest.durationS)}</dd>
              <dd className="about">{formatShortDate(longest.startedAt)}</dd>
            </div>
            <div>
              <dt>{translate("Weiteste Fahrt")}</dt>
              <dd>{formatKm(farthest.distanceM)} km</dd>
              <dd className="about">{formatShortDate(farthest.startedAt)}</dd>
            </div>
            {steepest.ascentM > 0 && (
              <div>
                <dt>{translate("Meiste Höhenmeter")}</dt>
                <dd>{formatNumber(steepest.ascentM)} m</dd>
                <dd className="about">{formatShortDate(steepest.startedAt)}</dd>
              </div>
            )}
          </dl>
        </div>
      </div>
    </div>
  );
}

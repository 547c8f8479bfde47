import type { ReactNode } from "react";
import { formatElapsed, formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { AwardSummary } from "../../training/progress/ProgressSummary";
import { UnsavedRide } from "../../training/record/UnsavedRide";
import { StatValue } from "../../ui/StatValue";
import type { FinishRecord } from "../session/finishRecord";
import { Overlay } from "./Overlay";

interface Props {
  finish: FinishRecord;
  /** Whether the ride could not be stored. A new best time isn't celebrated then. */
  isLost: boolean;
  /** Called when another try to store the ride has worked. */
  onStored: () => void;
  onDetail: () => void;
  onRestart?: () => void;
  /** Whether the ride belongs to an event: leaving it leads back to the event's screen, not to the choice of routes. */
  isEvent: boolean;
  /** Other riders who were on the road, and their results so far. */
  others: ReactNode;
  onLeave: () => void;
}

/** Card with the results of a ride. */
export function FinishCard({ finish, isLost, onStored, onDetail, onRestart, isEvent, others, onLeave }: Props) {
  const {
    early,
    newBest,
    timeS,
    distM,
    avgPowerW,
    ascentM,
    collect,
    points,
    rings,
    ringsTotal,
    ghostDeltaS,
    saved,
    ride,
    award,
  } = finish;
  const notes = [
    collect && translateFormat("{n} von {m} Checkpoints", { n: rings, m: ringsTotal }),
    ghostDeltaS !== null && ghostText(ghostDeltaS),
  ].filter(Boolean);
  return (
    <Overlay
      title={translate(early ? "Fahrt beendet" : "Im Ziel!")}
      aside={newBest && !isLost && <b className="rx-best">{translate("Neue Bestzeit!")}</b>}
    >
      <div className="rx-sum">
        <p className="rx-time">{formatElapsed(timeS)}</p>
        <div className="stats">
          <StatValue label={translate("Strecke")} value={formatNumber(distM / 1000, 1)} unit="km" />
          <StatValue label={translate("Leistung")} value={formatNumber(avgPowerW)} unit="W" />
          <StatValue label={translate("Höhenmeter")} value={formatNumber(ascentM)} unit="m" />
          {collect && <StatValue label={translate("Punkte")} value={formatNumber(points)} />}
        </div>
        {notes.length > 0 && <p>{notes.join(" · ")}</p>}
        {others}
        {!saved && <p className="rx-quiet">{translate("Fahrten unter einer Minute werden nicht gespeichert.")}</p>}
      </div>
      {ride && isLost ? <UnsavedRide ride={ride} onStored={onStored} /> : <AwardSummary award={award} />}
      <div className="rx-buttons">
        {ride && (
          <button type="button" className={isLost ? "btn" : "btn primary"} onClick={onDetail}>
            {translate("Auswertung und Strava")}
          </button>
        )}
        {onRestart && (
          <button type="button" className={ride ? "btn" : "btn primary"} onClick={onRestart}>
            {translate("Nochmal")}
          </button>
        )}
        <button type="button" className={ride || onRestart ? "btn" : "btn primary"} onClick={onLeave}>
          {translate(isEvent ? "Fertig" : "Streckenwahl")}
        </button>
      </div>
    </Overlay>
  );
}

export function ghostText(deltaS: number): string {
  const s = formatNumber(Math.abs(deltaS), Math.abs(deltaS) < 10 ? 3 : 1);
  return translateFormat(deltaS <= 0 ? "{s} s schneller als die Bestzeit" : "{s} s hinter der Bestzeit", { s });
}

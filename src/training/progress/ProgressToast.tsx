import { useEffect, useState } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { BadgeMedal } from "./BadgeMedal";
import { progressStore, type UnlockEvent } from "./progressStore";
import "./unlocks.css";

const shownMs = 4200;

/**
 * Names each new badge and level, one after the other, on every screen. Only a finish card hides it, since it shows
 * them itself.
 */
export function ProgressToast() {
  // Badges and levels still to be named; the first one is on the screen.
  const [waiting, setWaiting] = useState<readonly UnlockEvent[]>([]);
  useEffect(() => progressStore.unlocked.on((unlock) => setWaiting((before) => [...before, unlock])), []);
  const shown = waiting.at(0);
  useEffect(() => {
    if (!shown) return undefined;
    const timer = setTimeout(() => setWaiting((before) => before.slice(1)), shownMs);
    return () => clearTimeout(timer);
  }, [shown]);
  return (
    <div className="progress-toasts" role="status">
      {shown && <Toast key={keyOf(shown)} unlock={shown} />}
    </div>
  );
}

const keyOf = (unlock: UnlockEvent) => (unlock.type === "badge" ? unlock.badge.id : unlock.level);

function Toast({ unlock }: { unlock: UnlockEvent }) {
  return (
    <div className="progress-toast">
      {unlock.type === "badge" ? (
        <BadgeMedal badge={unlock.badge} earned />
      ) : (
        <span className="level-number">{unlock.level}</span>
      )}
      <span>
        <small>{translate(unlock.type === "badge" ? "Neues Abzeichen" : "Aufgestiegen")}</small>
        <b>
          {unlock.type === "badge" ? unlock.badge.name() : translateFormat("Level {n} erreicht!", { n: unlock.level })}
        </b>
      </span>
    </div>
  );
}

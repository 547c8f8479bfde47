import { useState } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { hasTrainer, useHubValue } from "../../ui/useTrainerHub";
import type { RouteEntry } from "../../world/records";
import { rideAscent, rideKm } from "../../world/routes/routeFigures";

interface Props {
  route: RouteEntry;
  laps: number;
  /** Whether the panel is fixed over the foot of the list. */
  isDocked: boolean;
  testing: boolean;
  onStart: () => void;
  onTest: () => void;
}

export function StartPanel({ route, laps, isDocked, testing, onStart, onTest }: Props) {
  const isConnected = useHubValue(hasTrainer);
  const [isSimulated, setSimulated] = useState(false);
  const test = () => {
    setSimulated(true);
    onTest();
  };
  return (
    <div className={`rs-start${isDocked ? " docked" : ""}`} data-nav-cover={isDocked || undefined}>
      <p>
        <b>{route.name()}</b>
        <span>
          {rideKm(route, laps)} km · {translateFormat("{hm} Hm", { hm: rideAscent(route, laps) })}
        </span>
        {!isConnected && !testing && (
          <span className="pill warn">
            <span className="dot" />
            {translate("Kein Trainer verbunden")}
          </span>
        )}
        {isConnected && isSimulated && (
          <span className="pill ok" role="status">
            <span className="dot" />
            {translate("Simulator verbunden")}
          </span>
        )}
      </p>
      <div className="actions">
        {!isConnected && (
          <button type="button" className="btn" disabled={testing} onClick={test}>
            {translate("Ohne Rad testen")}
          </button>
        )}
        <button type="button" className="btn primary" onClick={onStart}>
          {translate("Losfahren")}
        </button>
      </div>
    </div>
  );
}

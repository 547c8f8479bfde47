import type { PropsWithChildren } from "react";
import { translate } from "../../../i18n/translate";
import { hasTrainer, useHubValue } from "../../../ui/useTrainerHub";

/** The way into a ride. It goes without a trainer as well, but nobody should find that out on the way. */
export function StartRow({ onStart, children }: PropsWithChildren<{ onStart: () => void }>) {
  const isConnected = useHubValue(hasTrainer);
  return (
    <div className="start-row">
      <button type="button" className="btn primary" onClick={onStart}>
        {translate("Start")}
      </button>
      {children}
      {!isConnected && (
        <span className="pill warn">
          <span className="dot" />
          {translate("Kein Trainer verbunden")}
        </span>
      )}
    </div>
  );
}

import type { PropsWithChildren } from "react";
import { translate } from "../../../i18n/translate";
import { hasTrainer, useHubValue } from "../../../ui/useTrainerHub";

/** Button that starts a ride. It also works without a trainer, but then says beforehand that none is connected. */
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

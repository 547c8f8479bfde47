import { useSimulator } from "../../devices/useSimulator";
import { translate } from "../../i18n/translate";
import { hasTrainer, useHubValue } from "../../ui/useTrainerHub";

export function NoTrainerBanner() {
  const { state, connect } = useSimulator();
  if (useHubValue(hasTrainer)) return null;
  return (
    <div className="banner">
      <span>{translate("Kein Trainer verbunden. Du kannst die Spiele trotzdem ausprobieren.")}</span>
      <button type="button" className="btn primary" disabled={state === "connecting"} onClick={connect}>{translate("Ohne Rad testen")}</button>
    </div>
  );
}

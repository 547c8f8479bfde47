import { useSimulator } from "../../../devices/useSimulator";
import { translate } from "../../../i18n/translate";
import { hasTrainer, useHubValue } from "../../../ui/useTrainerHub";

/** Nothing once a trainer is connected. */
export function NoTrainerBanner() {
  const isConnected = useHubValue(hasTrainer);
  const simulator = useSimulator();
  if (isConnected) return null;
  return (
    <div className="banner">
      <span>{translate("Kein Trainer verbunden. Zum Ausprobieren gibt es einen Simulator.")}</span>
      <button type="button" className="btn" disabled={simulator.state === "connecting"} onClick={simulator.connect}>{translate("Ohne Rad testen")}</button>
    </div>
  );
}

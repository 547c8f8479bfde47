import { translate, type TextKey } from "../i18n/translate";
import { hasTrainer, useHubValue } from "../ui/useTrainerHub";
import { useSimulator } from "./useSimulator";

interface Props {
  text?: TextKey;
  isPrimary?: boolean;
}

/** Offers a simulator while no trainer is connected, and confirms once the simulator is connected. */
export function NoTrainerBanner({
  text = "Kein Trainer verbunden. Zum Ausprobieren gibt es einen Simulator.",
  isPrimary = false,
}: Props) {
  const connected = useHubValue((hub) => (hasTrainer(hub) ? hub.trainer?.kind : undefined));
  const { state, connect } = useSimulator();
  if (connected)
    return (
      connected === "sim" &&
      state !== "off" && (
        <div className="banner ok" role="status">
          {translate("Simulator verbunden. Er tritt für dich, du kannst gleich losfahren.")}
        </div>
      )
    );
  return (
    <div className="banner">
      <span>{translate(text)}</span>
      <button
        type="button"
        className={isPrimary ? "btn primary" : "btn"}
        disabled={state === "connecting"}
        onClick={connect}
      >
        {translate("Ohne Rad testen")}
      </button>
    </div>
  );
}

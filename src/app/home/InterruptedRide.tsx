import { translate } from "../../i18n/translate";

/** The next start after a crash or a closed tab has saved the ride. */
export function InterruptedRide({ onOpen }: { onOpen: () => void }) {
  return (
    <div className="banner ok" role="status">
      <p>{translate("Deine letzte Fahrt wurde unterbrochen. Du findest sie im Verlauf.")}</p>
      <button type="button" className="btn" onClick={onOpen}>{translate("Verlauf")}</button>
    </div>
  );
}

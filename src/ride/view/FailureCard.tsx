import { translate, translateMessage } from "../../i18n/translate";
import { Overlay } from "./Overlay";

export function FailureCard({ error, onLeave }: { error: string; onLeave: () => void }) {
  return (
    <Overlay title={translate("Welt konnte nicht starten")}>
      <p>{translateMessage(error)}</p>
      <div className="rx-buttons">
        <button type="button" className="btn primary" onClick={onLeave}>
          {translate("Zurück")}
        </button>
      </div>
    </Overlay>
  );
}

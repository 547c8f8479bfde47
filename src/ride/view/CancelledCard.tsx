import { translate } from "../../i18n/translate";
import { Overlay } from "./Overlay";

interface Props {
  title: string;
  onLeave: () => void;
  onAlone: () => void;
}

/** Shown to riders who wait at the start line of a group ride that is cancelled. */
export function CancelledCard({ title, onLeave, onAlone }: Props) {
  return (
    <Overlay title={title}>
      <p role="alert">{translate("Event ist nicht mehr offen")}</p>
      <div className="rx-buttons">
        <button type="button" className="btn primary" onClick={onLeave}>
          {translate("Zurück")}
        </button>
        <button type="button" className="btn" onClick={onAlone}>
          {translate("Allein fahren")}
        </button>
      </div>
    </Overlay>
  );
}

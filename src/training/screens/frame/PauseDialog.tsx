import { translate } from "../../../i18n/translate";
import { Dialog } from "../../../ui/Dialog";
import { LostDevices } from "../../../ui/LostDevices";
import { formatDuration } from "../../analysis/rideTexts";

interface Props {
  elapsedS: number;
  note?: string;
  onResume: () => void;
  onSkip?: () => void;
  onEnd: () => void;
  endLabel?: string;
}

export function PauseDialog({ elapsedS, note, onResume, onSkip, onEnd, endLabel = translate("Fahrt beenden") }: Props) {
  return (
    <Dialog
      title={translate("Pause")}
      aside={<span className="tr-clock">{formatDuration(elapsedS)}</span>}
      className="tr-pause"
    >
      {note && <p>{note}</p>}
      <LostDevices />
      <button type="button" className="btn primary" data-autofocus="" onClick={onResume}>
        {translate("Weiter")}
      </button>
      {onSkip && (
        <button type="button" className="btn" onClick={onSkip}>
          {translate("Intervall überspringen")}
        </button>
      )}
      <button type="button" className="btn" onClick={onEnd}>
        {endLabel}
      </button>
    </Dialog>
  );
}

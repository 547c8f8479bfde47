import { useEffect, useId, useRef } from "react";
import { translate } from "../../../i18n/translate";
import { focusWithLastMode } from "../../../ui/navigation/focus";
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
  const id = useId();
  const resumeButton = useRef<HTMLButtonElement>(null);
  useEffect(() => { if (resumeButton.current) focusWithLastMode(resumeButton.current); }, []);
  return (
    <div className="dialog-bg tr-pause" role="dialog" aria-modal="true" aria-labelledby={id} data-nav-trap="">
      <div className="dialog">
        <header><h2 id={id}>{translate("Pause")}</h2><span className="tr-clock">{formatDuration(elapsedS)}</span></header>
        {note && <p>{note}</p>}
        <button ref={resumeButton} type="button" className="btn primary" data-autofocus="" onClick={onResume}>{translate("Weiter")}</button>
        {onSkip && <button type="button" className="btn" onClick={onSkip}>{translate("Intervall überspringen")}</button>}
        <button type="button" className="btn" onClick={onEnd}>{endLabel}</button>
      </div>
    </div>
  );
}

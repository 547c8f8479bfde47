import { useEffect, useId, useRef } from "react";
import { translate } from "../i18n/translate";
import { focusWithLastMode } from "./navigation/focus";
import { useBackToClose } from "./useBackToClose";

interface Props {
  title: string;
  text: string;
  /** On the button that does it. */
  confirm: string;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Asks before something can't be undone. The focus starts on the harmless answer. */
export function ConfirmDialog({ title, text, confirm, onConfirm, onCancel }: Props) {
  const id = useId();
  const cancelButton = useRef<HTMLButtonElement>(null);
  useBackToClose(onCancel);
  useEffect(() => { if (cancelButton.current) focusWithLastMode(cancelButton.current); }, []);
  return (
    <div className="dialog-bg" role="dialog" aria-modal="true" aria-labelledby={id} data-nav-trap="">
      <div className="dialog">
        <h2 id={id}>{title}</h2>
        <p>{text}</p>
        <div className="row">
          <button ref={cancelButton} type="button" className="btn" data-autofocus="" onClick={onCancel}>{translate("Abbrechen")}</button>
          <button type="button" className="btn primary" onClick={onConfirm}>{confirm}</button>
        </div>
      </div>
    </div>
  );
}

import { translate } from "../i18n/translate";
import { Dialog } from "./Dialog";

interface Props {
  title: string;
  text: string;
  /** Label of the button that goes ahead. */
  confirm: string;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Asks before the rider does something that can't be undone. The focus starts on the harmless answer. */
export function ConfirmDialog({ title, text, confirm, onConfirm, onCancel }: Props) {
  return (
    <Dialog title={title} onClose={onCancel}>
      <p>{text}</p>
      <div className="row">
        <button type="button" className="btn" data-autofocus="" onClick={onCancel}>
          {translate("Abbrechen")}
        </button>
        <button type="button" className="btn primary" onClick={onConfirm}>
          {confirm}
        </button>
      </div>
    </Dialog>
  );
}

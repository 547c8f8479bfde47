import { translate } from "../../i18n/translate";
import "./forms.css";

interface Props {
  label: string;
  isBusy: boolean;
  style?: string;
}

/** Stays in focus while busy, which a disabled button doesn't. The form itself ignores a second press. */
export function SubmitButton({ label, isBusy, style = "primary" }: Props) {
  return (
    <button type="submit" className={`btn ${style}`} aria-disabled={isBusy}>
      {isBusy ? translate("Bitte warten ...") : label}
    </button>
  );
}

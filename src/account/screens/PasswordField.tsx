import { useRef, useState, type KeyboardEvent } from "react";
import { translate } from "../../i18n/translate";
import { pageFocus } from "../../ui/navigation/focus";
import { maxPasswordLength } from "../client/inputRules";
import "./forms.css";

interface Props {
  id: string;
  label: string;
  value: string;
  onChange: (value: string) => void;
  autoComplete: "current-password" | "new-password";
  hint?: string;
  autoFocus?: boolean;
}

export function PasswordField({ id, label, value, onChange, autoComplete, hint, autoFocus }: Props) {
  const [isShown, setShown] = useState(false);
  const toggle = useRef<HTMLButtonElement>(null);
  const hintId = hint && `${id}-hint`;

  /** Lets the right arrow lead on to the button once the cursor is at the end of the text. */
  function leaveAtEnd({ key, currentTarget: { selectionStart } }: KeyboardEvent<HTMLInputElement>): void {
    if (key === "ArrowRight" && selectionStart === value.length && toggle.current)
      pageFocus.focusWithLastMode(toggle.current);
  }

  return (
    <div className="field">
      <label htmlFor={id}>{label}</label>
      <div className="password-field">
        <input
          id={id}
          type={isShown ? "text" : "password"}
          value={value}
          maxLength={maxPasswordLength}
          autoComplete={autoComplete}
          autoFocus={autoFocus}
          // A shown password is no text to correct, let alone to send to a spelling service.
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          aria-describedby={hintId}
          onKeyDown={leaveAtEnd}
          onChange={(event) => onChange(event.target.value)}
        />
        <button
          ref={toggle}
          type="button"
          className="btn ghost"
          aria-pressed={isShown}
          onClick={() => setShown(!isShown)}
        >
          {translate(isShown ? "Verbergen" : "Zeigen")}
        </button>
      </div>
      {hint && (
        <p className="note" id={hintId}>
          {hint}
        </p>
      )}
    </div>
  );
}

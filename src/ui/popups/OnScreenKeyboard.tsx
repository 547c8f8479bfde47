import { useEffect, useEffectEvent, useRef, useState } from "react";
import { currentLanguage, translate } from "../../i18n/translate";
import { setInputValue, type TextField } from "../navigation/fields";
import { takeKeys } from "../navigation/keyTakers";
import { useHubAction } from "../useTrainerHub";
import { closePopupAndRefocus, useBackClosesPopup, useFocusOnMount } from "./closing";
import {
  characters,
  editKeyboardText,
  keyboardAutoShift,
  keyboardRows,
  type KeyboardEdit,
  type TextPurpose,
} from "./keyboardText";
import { PopupFrame } from "./PopupFrame";

interface Props {
  field: TextField;
  title: string;
}

/** Types into a field with arrows and buttons; a real keyboard works along. */
export function OnScreenKeyboard({ field, title }: Props) {
  const [text, setText] = useState(field.value);
  const purpose = purposeOf(field);
  const startsBig = (written: string) => !purpose && keyboardAutoShift(written);
  const [shift, setShift] = useState(() => startsBig(field.value));
  const firstKey = useRef<HTMLButtonElement>(null);
  const limit = field.maxLength > 0 ? field.maxLength : undefined;
  const secret = field.type === "password";
  useBackClosesPopup(field);
  useFocusOnMount(firstKey);

  // Two presses may come before the next render, so each counts from the text that the one before it left.
  const latest = useRef(text);
  const edit = (change: KeyboardEdit) => {
    latest.current = editKeyboardText(latest.current, change, limit);
    setText(latest.current);
    setShift(startsBig(latest.current));
  };
  const onKey = useEffectEvent(({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
    const change = ctrlKey || metaKey || altKey ? undefined : editOfKey(key);
    if (change) edit(change);
    return change !== undefined;
  });
  useEffect(() => takeKeys((event) => onKey(event)), []);
  useHubAction((action) => {
    if (action === "special") edit({ kind: "back" });
    else if (action === "view") setShift((on) => !on);
    else return false;
    return true;
  });

  const finish = () => {
    if (text !== field.value) setInputValue(field, text);
    closePopupAndRefocus(field);
  };
  return (
    <PopupFrame field={field} title={title} className="nav-osk">
      <div className="nav-osk-head">
        <h2 className="nav-pop-title">{title}</h2>
        {limit !== undefined && (
          <span className="nav-osk-count">
            {characters(text).length}/{limit}
          </span>
        )}
      </div>
      <div className="nav-osk-text" aria-live={secret ? "off" : "polite"} aria-hidden={secret || undefined}>
        <div>
          {secret ? "•".repeat(characters(text).length) : text}
          <span className="nav-caret" />
        </div>
      </div>
      <div className="nav-osk-keys">
        {keyboardRows(currentLanguage(), shift, purpose).map((row, r) => (
          <div key={r} className="nav-osk-row">
            {row.map((ch, i) => (
              <button
                key={i}
                ref={r === 1 && i === 0 ? firstKey : undefined}
                type="button"
                className="nav-osk-key"
                onClick={() => edit({ kind: "char", ch })}
              >
                {ch}
              </button>
            ))}
          </div>
        ))}
        <div className="nav-osk-row">
          <button
            type="button"
            className="nav-osk-key wide"
            aria-label={translate("Umschalten")}
            aria-pressed={shift}
            onClick={() => setShift(!shift)}
          >
            ⇧
          </button>
          <button
            type="button"
            className="nav-osk-key space"
            aria-label={translate("Leerzeichen")}
            onClick={() => edit({ kind: "space" })}
          />
          <button
            type="button"
            className="nav-osk-key wide"
            aria-label={translate("Löschen")}
            onClick={() => edit({ kind: "back" })}
          >
            ⌫
          </button>
        </div>
      </div>
      <div className="nav-pop-actions">
        <button type="button" className="btn" onClick={() => closePopupAndRefocus(field)}>
          {translate("Abbrechen")}
        </button>
        <button type="button" className="btn primary" onClick={finish}>
          {translate("Fertig")}
        </button>
      </div>
    </PopupFrame>
  );
}

/** Passwords are recognised by `autocomplete`, because their field has the type "text" while they are shown. */
const purposeOf = ({ type, autocomplete }: TextField): TextPurpose | undefined =>
  type === "email" ? "address" : autocomplete.endsWith("password") ? "password" : undefined;

/** What a real key types. Arrows, Enter, Escape and Tab stay with the navigation. */
function editOfKey(key: string): KeyboardEdit | undefined {
  if (key === "Backspace") return { kind: "back" };
  if (key === " ") return { kind: "space" };
  return characters(key).length === 1 ? { kind: "char", ch: key } : undefined;
}

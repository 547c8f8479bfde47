import { useRef, useState } from "react";
import { translate } from "../../i18n/translate";
import { setInputValue } from "../navigation/fields";
import { closePopupAndRefocus, useBackClosesPopup, useFocusOnMount } from "./closing";
import { PopupFrame } from "./PopupFrame";

interface Props {
  field: HTMLSelectElement;
  title: string;
}

/** Stands in for the browser's own list, which no controller can steer. */
export function SelectListPopup({ field, title }: Props) {
  // The options as they were when the popup opened. Later changes of the field don't reach it.
  const [{ options, selected }] = useState(() => ({
    options: [...field.options].map(({ value, text, disabled }) => ({ value, label: text || value, disabled })),
    selected: field.selectedIndex,
  }));
  const first = useRef<HTMLButtonElement>(null);
  useBackClosesPopup(field);
  useFocusOnMount(first);

  const choose = (index: number) => {
    if (index !== field.selectedIndex) setInputValue(field, options[index].value);
    closePopupAndRefocus(field);
  };
  return (
    <PopupFrame field={field} title={title} className="nav-list">
      <h2 className="nav-pop-title">{title}</h2>
      <div className="nav-list-opts" role="listbox" aria-label={title}>
        {options.map(({ value, label, disabled }, i) => (
          <button
            key={i}
            ref={i === Math.max(0, selected) ? first : undefined}
            type="button"
            className="nav-opt"
            role="option"
            value={value}
            aria-selected={i === selected}
            data-autofocus={i === selected ? "" : undefined}
            disabled={disabled}
            onClick={() => choose(i)}
          >
            {label}
          </button>
        ))}
      </div>
      <div className="nav-pop-actions">
        <button type="button" className="btn" onClick={() => closePopupAndRefocus(field)}>
          {translate("Abbrechen")}
        </button>
      </div>
    </PopupFrame>
  );
}

import { useState } from "react";
import type { ControllerButton } from "../../core/records";
import { translate, translateFormat } from "../../i18n/translate";
import { controllerHints, isHintActive, withActiveHints, type PadKind, type PadState } from "./checkedHints";
import { ClickPadDrawing } from "./ClickPadDrawing";
import { HandlebarPadDrawing } from "./HandlebarPadDrawing";

interface Props {
  kind: PadKind;
  pressed: ReadonlySet<ControllerButton>;
  paddle: number;
}

/** A drawing of the controller that lights up with its keys, and what each of them does. */
export function ControllerPad({ kind, pressed, paddle }: Props) {
  const checked = useCheckedHints(kind, { pressed, paddle });
  const hints = controllerHints[kind];
  return (
    <div className="device-pad">
      {kind === "click" ? (
        <ClickPadDrawing pressed={pressed} />
      ) : (
        <HandlebarPadDrawing side={kind} pressed={pressed} paddle={paddle} />
      )}
      <ul className="pad-legend">
        {hints.map((hint, i) => (
          <li
            key={hint.text}
            className={`${isHintActive(hint, { pressed, paddle }) ? "lit " : ""}${checked.has(i) ? "done" : ""}`}
          >
            <span className="pad-key" data-pad={hint.key}>
              {hint.key}
            </span>{" "}
            {translate(hint.text)}
            {checked.has(i) && <span className="pad-tick">✓</span>}
          </li>
        ))}
      </ul>
      <p className="note pad-count" role="status">
        {checked.size === hints.length
          ? translate("Alle Tasten geprüft")
          : translateFormat("{n} von {m} geprüft", { n: checked.size, m: hints.length })}
      </p>
    </div>
  );
}

/** Which hints the rider has tried. They keep their ticks as long as the drawing is shown. */
export function useCheckedHints(kind: PadKind, state: PadState): ReadonlySet<number> {
  const [checked, setChecked] = useState<ReadonlySet<number>>(new Set<number>());
  const next = withActiveHints(checked, kind, state);
  if (next !== checked) setChecked(next);
  return next;
}

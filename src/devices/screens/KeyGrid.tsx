import type { PointerEvent, TouchEvent } from "react";
import {
  leftButtons,
  rightButtons,
  type ControllerButton,
  type ControllerDriver,
  type ControllerSnapshot,
} from "../../core/records";
import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { KeyboardController, simKeyLabels } from "../controllers/keyboardController";
import { analogBarStyle } from "./analogBar";

export const buttonLabels: Readonly<Record<ControllerButton, string>> = {
  up: "↑",
  down: "↓",
  left: "←",
  right: "→",
  shiftUpL: "S+",
  shiftDownL: "S−",
  powerUpL: "P",
  onL: "⏻",
  paddleL: "◖",
  y: "Y",
  z: "Z",
  a: "A",
  b: "B",
  shiftUpR: "S+",
  shiftDownR: "S−",
  powerUpR: "P",
  onR: "⏻",
  paddleR: "◗",
};
const gridsOf = { left: [leftButtons], right: [rightButtons], unknown: [leftButtons, rightButtons] };

interface Props {
  controller: ControllerDriver;
  snapshot: ControllerSnapshot;
}

/** All keys of a controller as buttons. On a simulated one the pointer can press them. */
export function KeyGrid({ controller, snapshot }: Props) {
  const { pressed, analogLR, analogUD } = snapshot;
  return (
    <>
      {gridsOf[controller.side].map((buttons) => (
        <div key={buttons[0]} className="key-grid" data-nav-skip>
          {buttons.map((id) => (
            <button
              key={id}
              type="button"
              tabIndex={-1}
              title={id}
              className={pressed.has(id) ? "lit" : ""}
              {...pointerPress(controller, id)}
            >
              <ButtonLabel id={id} />
              {controller instanceof KeyboardController && <kbd>{simKeyLabels[id]}</kbd>}
            </button>
          ))}
        </div>
      ))}
      <AnalogBar label={translate("Paddel")} value={analogLR} />
      <AnalogBar label={translate("Bremse")} value={analogUD} />
    </>
  );
}

/** Many fonts lack the power symbol, so it is drawn. */
function ButtonLabel({ id }: { id: ControllerButton }) {
  if (id !== "onL" && id !== "onR") return buttonLabels[id];
  return (
    <>
      <span className="only-read-aloud">{buttonLabels[id]}</span>
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d="M12 3v8M6.5 6.5a8 8 0 1 0 11 0" />
      </svg>
    </>
  );
}

function AnalogBar({ label, value }: { label: string; value: number }) {
  return (
    <div className="analog">
      <span>{label}</span>
      <span className="analog-bar">
        <span style={analogBarStyle(value)} />
      </span>
      <span className="analog-value">{formatNumber(value * 100)}</span>
    </div>
  );
}

/** Lets the pointer press a simulated button, until it is released or leaves the key. */
function pointerPress(controller: ControllerDriver, id: ControllerButton) {
  if (!(controller instanceof KeyboardController)) return {};
  const release = () => controller.press(id, false);
  return {
    onPointerDown({ currentTarget, pointerId }: PointerEvent<HTMLElement>) {
      // Browsers capture a finger, which would then hold the key however far it slides.
      if (currentTarget.hasPointerCapture(pointerId)) currentTarget.releasePointerCapture(pointerId);
      controller.press(id, true);
    },
    onPointerUp: release,
    onPointerLeave: release,
    onPointerCancel: release,
    // The press may have scrolled the page: a finger's click would go to what lies there now.
    onTouchEnd(event: TouchEvent<HTMLElement>) {
      event.preventDefault();
    },
  };
}

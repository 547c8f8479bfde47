import { useEffect, useEffectEvent, type CSSProperties } from "react";
import type { ControllerAction } from "../../../core/records";
import { trainerHub } from "../../../core/trainerHub";
import { takeKeys } from "../../../ui/navigation/keyTakers";
import { hasRealPad, useHubValue } from "../../../ui/useTrainerHub";
import { unbroken } from "./unbroken";
import { holdMs } from "./useHoldToSkip";

export type KeyGlyph = "▲▼" | "◀▶" | "⇅" | "A" | "B" | "▶";
export type KeyHint = readonly [keys: KeyGlyph, text: string];

interface RideKey {
  glyph: string;
  /** Key on the keyboard that works like this button of the controller. */
  key?: string;
  means?: string;
  /** SVG path that replaces the letter for riders who have no button with this letter on it. */
  sign?: string;
  /** What a press does. A key without an action is held instead. */
  action?: ControllerAction;
}

/**
 * Buttons of the controller that belong to each hint. Since not everybody has a controller, all of them can also be
 * pressed on the screen, and those with a `key` on the keyboard.
 */
const keys: Record<KeyGlyph, readonly RideKey[]> = {
  "▲▼": [
    { glyph: "▼", key: "ArrowDown", means: "−", action: "down" },
    { glyph: "▲", key: "ArrowUp", means: "+", action: "up" },
  ],
  "◀▶": [
    { glyph: "◀", key: "ArrowLeft", means: "−", action: "left" },
    { glyph: "▶", key: "ArrowRight", means: "+", action: "right" },
  ],
  "⇅": [
    { glyph: "−", key: "-", means: "−", action: "gearDown" },
    { glyph: "+", key: "+", means: "+", action: "gearUp" },
  ],
  A: [{ glyph: "A", sign: "M5 12.5l4.5 4.5L19 7.5", action: "confirm" }],
  B: [{ glyph: "B", sign: "M8.5 5.5v13M15.5 5.5v13", action: "back" }],
  "▶": [{ glyph: "▶", key: "ArrowRight" }],
};

interface Props {
  items: readonly KeyHint[];
  /** Whether the pause dialog is open, which then gets the keyboard. */
  isPaused?: boolean;
  /** Whether the rider is holding the key that has to be held. Its bar fills meanwhile. */
  holding?: boolean;
  onHold?: (down: boolean) => void;
}

/** What the controller's buttons do right now. */
export function RideKeyHints({ items, isPaused = false, holding = false, onHold }: Props) {
  const hasLetters = useHubValue(hasRealPad);
  const letGo = () => onHold?.(false);
  const find = (pressed: string) => items.flatMap(([name]) => keys[name]).find(({ key }) => key === pressed);
  const onKey = useEffectEvent(({ key, repeat, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean => {
    const found = isPaused || altKey || ctrlKey || metaKey ? undefined : find(key);
    if (found && !repeat) {
      if (found.action) trainerHub.handleAction(found.action);
      else onHold?.(true);
    }
    return found !== undefined;
  });
  const onKeyUp = useEffectEvent(({ key }: KeyboardEvent) => {
    const found = find(key);
    if (found && !found.action) letGo();
  });
  useEffect(() => {
    const up = (event: KeyboardEvent) => onKeyUp(event);
    const stop = takeKeys((event) => onKey(event));
    document.addEventListener("keyup", up);
    return () => {
      stop();
      document.removeEventListener("keyup", up);
    };
  }, []);
  return (
    <ul className="tr-keys">
      {items.map(([name, text]) => (
        <li
          key={name}
          className={name === "▶" && holding ? "held" : undefined}
          style={{ "--hold": `${holdMs}ms` } as CSSProperties}
        >
          {keys[name].map(({ glyph, means, sign, action }) =>
            action ? (
              <button
                key={glyph}
                type="button"
                aria-label={means ? `${text} ${means}` : text}
                onClick={() => trainerHub.handleAction(action)}
              >
                {sign && !hasLetters ? (
                  <svg viewBox="0 0 24 24" aria-hidden="true">
                    <path d={sign} />
                  </svg>
                ) : (
                  glyph
                )}
              </button>
            ) : (
              <button
                key={glyph}
                type="button"
                aria-label={text}
                onPointerDown={() => onHold?.(true)}
                onPointerUp={letGo}
                onPointerLeave={letGo}
                onPointerCancel={letGo}
                onContextMenu={(event) => event.preventDefault()}
              >
                {glyph}
              </button>
            ),
          )}
          <span>{unbroken(text)}</span>
        </li>
      ))}
    </ul>
  );
}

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
  /** The same key on the keyboard. */
  key?: string;
  means?: string;
  /** A line drawing for those who have no button with this letter on it. */
  sign?: string;
  /** Without one, the key is held. */
  action?: ControllerAction;
}

/** Each can also be pressed on the screen and the keyboard, since not everybody has a controller. */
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
  /** The keyboard then belongs to the dialog. */
  isPaused?: boolean;
  /** Fills the bar of the key that is held. */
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

import type { CSSProperties } from "react";
import type { ControllerAction } from "../../../core/records";
import { trainerHub } from "../../../core/trainerHub";
import { unbroken } from "./unbroken";
import { holdMs } from "./useHoldToSkip";

export type KeyGlyph = "▲▼" | "◀▶" | "⇅" | "A" | "B" | "▶";
export type KeyHint = readonly [keys: KeyGlyph, text: string];

/** Each key can also be pressed on the screen, since not everybody has a controller. One without an action is held. */
const keys: Record<KeyGlyph, readonly { glyph: string; means?: string; action?: ControllerAction }[]> = {
  "▲▼": [{ glyph: "▼", means: "−", action: "down" }, { glyph: "▲", means: "+", action: "up" }],
  "◀▶": [{ glyph: "◀", means: "−", action: "left" }, { glyph: "▶", means: "+", action: "right" }],
  "⇅": [{ glyph: "−", means: "−", action: "gearDown" }, { glyph: "+", means: "+", action: "gearUp" }],
  "A": [{ glyph: "A", action: "confirm" }],
  "B": [{ glyph: "B", action: "back" }],
  "▶": [{ glyph: "▶" }],
};

interface Props {
  items: readonly KeyHint[];
  /** Fills the bar of the key that is held. */
  holding?: boolean;
  onHold?: (down: boolean) => void;
}

/** What the controller's buttons do right now. */
export function RideKeyHints({ items, holding = false, onHold }: Props) {
  const letGo = () => onHold?.(false);
  return (
    <ul className="tr-keys">
      {items.map(([name, text]) => (
        <li key={name} className={name === "▶" && holding ? "held" : undefined} style={{ "--hold": `${holdMs}ms` } as CSSProperties}>
          {keys[name].map(({ glyph, means, action }) => action
            ? <button key={glyph} type="button" aria-label={means ? `${text} ${means}` : text} onClick={() => trainerHub.handleAction(action)}>{glyph}</button>
            : (
              <button
                key={glyph} type="button" aria-label={text} onPointerDown={() => onHold?.(true)} onPointerUp={letGo} onPointerLeave={letGo} onPointerCancel={letGo}
                onContextMenu={(event) => event.preventDefault()}
              >
                {glyph}
              </button>
            ))}
          <span>{unbroken(text)}</span>
        </li>
      ))}
    </ul>
  );
}

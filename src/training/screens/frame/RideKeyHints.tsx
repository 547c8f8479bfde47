import type { CSSProperties } from "react";
import type { ControllerAction } from "../../../core/records";
import { trainerHub } from "../../../core/trainerHub";
import { holdMs } from "./useHoldToSkip";

export type KeyGlyph = "▲▼" | "◀▶" | "⇅" | "A" | "B" | "▶";
export type KeyHint = readonly [keys: KeyGlyph, text: string];

/** Each key can also be pressed on the screen, since not everybody has a controller. */
const keys: Record<KeyGlyph, readonly { glyph: string; means?: string; action?: ControllerAction }[]> = {
  "▲▼": [{ glyph: "▼", means: "−", action: "down" }, { glyph: "▲", means: "+", action: "up" }],
  "◀▶": [{ glyph: "◀", means: "−", action: "left" }, { glyph: "▶", means: "+", action: "right" }],
  "⇅": [{ glyph: "−", means: "−", action: "gearDown" }, { glyph: "+", means: "+", action: "gearUp" }],
  "A": [{ glyph: "A", action: "confirm" }],
  "B": [{ glyph: "B", action: "back" }],
  // Held on the controller; on the screen, the pause offers the same.
  "▶": [{ glyph: "▶" }],
};

/** What the controller's buttons do right now. `holding` fills the bar of the one that is held. */
export function RideKeyHints({ items, holding = false }: { items: readonly KeyHint[]; holding?: boolean }) {
  return (
    <ul className="tr-keys">
      {items.map(([name, text]) => (
        <li key={name} className={name === "▶" && holding ? "held" : undefined} style={{ "--hold": `${holdMs}ms` } as CSSProperties}>
          {keys[name].map(({ glyph, means, action }) => action
            ? <button key={glyph} type="button" aria-label={means ? `${text} ${means}` : text} onClick={() => trainerHub.handleAction(action)}>{glyph}</button>
            : <kbd key={glyph}>{glyph}</kbd>)}
          <span>{text}</span>
        </li>
      ))}
    </ul>
  );
}

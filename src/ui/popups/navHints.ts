import type { TextKey } from "../../i18n/translate";
import type { HintMode } from "../navigation/hintMode";

/** `cls` gives the chip the look of its button. */
export interface HintEntry {
  key: string;
  cls: "dpad" | "wide" | "a" | "b" | "y" | "shift";
  text: TextKey;
}

const chips = {
  all: { key: "✥", cls: "dpad" },
  upDown: { key: "▲▼", cls: "wide" },
  sideways: { key: "◀▶", cls: "wide" },
  a: { key: "A", cls: "a" },
  b: { key: "B", cls: "b" },
  y: { key: "Y", cls: "y" },
  big: { key: "±", cls: "shift" },
} as const;

const hint = (chip: keyof typeof chips, text: TextKey): HintEntry => ({ ...chips[chip], text });
const back = hint("b", "Zurück");
const cancel = hint("b", "Abbrechen");
const done = hint("a", "Fertig");
const move = hint("all", "Bewegen");

const hints: Record<HintMode, readonly HintEntry[]> = {
  range: [hint("upDown", "Bewegen"), hint("sideways", "Wert ändern"), hint("big", "Große Schritte"), back],
  field: [move, hint("a", "Ändern"), back],
  edit: [hint("all", "Wert ändern"), hint("big", "Große Schritte"), done, cancel],
  editDateTime: [hint("upDown", "Uhrzeit"), hint("sideways", "Tag"), done, cancel],
  editDate: [hint("upDown", "Woche"), hint("sideways", "Tag"), done, cancel],
  editTime: [hint("all", "Uhrzeit"), done, cancel],
  select: [move, hint("a", "Liste öffnen"), back],
  text: [move, hint("a", "Tastatur"), back],
  keyboard: [move, hint("a", "Taste"), hint("y", "Löschen"), cancel],
  list: [hint("upDown", "Bewegen"), hint("a", "Übernehmen"), cancel],
  move: [move, hint("a", "Auswählen"), back],
  "move:page": [move, hint("a", "Auswählen"), hint("big", "Blättern"), back],
};

export function navHints(mode: HintMode): readonly HintEntry[] {
  return hints[mode];
}

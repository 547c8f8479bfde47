import { clamp } from "../../../core/numbers";
import { strokeLetters, wordLetters, wordWidth } from "../mesh/strokeLetters";
import type { Texel } from "./bakeCells";
import { paint } from "./facadeTexel";

/** Names on the signs of shops and offices. */
const words = [
  "BRAUHAUS",
  "CAFÉ",
  "GASTHAUS",
  "WEINSTUBE",
  "BISTRO",
  "PIZZERIA",
  "EISCAFÉ",
  "SUPPENBAR",
  "KAFFEE",
  "GRILL",
  "MODE",
  "MÄNTEL",
  "BLUMEN",
  "FEINKOST",
  "DROGERIE",
  "WEINE",
  "GEWÜRZE",
  "BÄCKEREI",
  "TEELADEN",
  "APOTHEKE",
  "KIOSK",
  "BÜCHER",
  "MUSIK",
  "SPIELE",
  "KONTOR",
  "ATRIUM",
  "FORUM",
] as const;
export type ShopWord = (typeof words)[number];

const columns = 3;
const rows = 9;
/** Height of the part of the layer that holds all names, and height of a letter. The layer is 1 high. */
export const wordsTo = 116 / 256;
const letterUp = 8.8 / 256;
const [fromLeft, fromBelow] = [0.01, 0.004];
const barHalf = 0.09;
/** Size of a texel, as a share of a letter's height. */
const texelUp = 1 / 256 / letterUp;

const lines = words.map((word) =>
  wordLetters(word).flatMap(([letter, x]) =>
    strokeLetters[letter].map(([ax, ay, bx, by]) => [ax + x, ay, bx + x, by] as const),
  ),
);

/** Paints a texel of a name: light letters on a board that takes on the colour of its face. */
export function paintWord(u: number, v: number): Texel {
  const column = Math.floor(u * columns);
  const row = Math.floor((v / wordsTo) * rows);
  const x = (u - column / columns - fromLeft) / letterUp;
  const y = (v - (row / rows) * wordsTo - fromBelow) / letterUp;
  let away = Infinity;
  for (const [ax, ay, bx, by] of lines[row * columns + column] ?? []) {
    const [dx, dy] = [bx - ax, by - ay];
    const along = clamp(((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy), 0, 1);
    away = Math.min(away, Math.hypot(x - ax - along * dx, y - ay - along * dy));
  }
  const ink = clamp(0.5 + (barHalf - away) / texelUp, 0, 1);
  return paint(255 - 10 * ink, 255 - 20 * ink, 255 - 50 * ink, 1 - ink, 0, 1);
}

/** Where a word begins on the layer, which is 1 wide and high, and how large it is there. */
export function wordPlace(word: ShopWord): Record<"u" | "v" | "wide" | "high" | "letterUp", number> {
  const at = words.indexOf(word);
  return {
    u: (at % columns) / columns + fromLeft / 2,
    v: (Math.floor(at / columns) / rows) * wordsTo + fromBelow / 2,
    wide: fromLeft + wordWidth(word) * letterUp,
    high: 1.38 * letterUp,
    letterUp,
  };
}

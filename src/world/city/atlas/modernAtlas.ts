import { hash3 } from "../../../core/random";
import { bakeCells, type BakedCells, bakedOnce, type PaintCell, toByte } from "./bakeCells";
import { modernCellPainters } from "./modernPainters";

const cells = Object.values(modernCellPainters).map((paint): PaintCell => (u, v, x, y) => paint(u, v, (hash3(x, y, 1) - 0.5) * 0.025));

/** The mask tells glass, windows that may be lit, warm lamps and red signal lights. */
export const bakeModernAtlas = bakedOnce<BakedCells>(function* (isLate) {
  const { colours, masks } = yield* bakeCells(cells, 4, isLate);
  return { colours, masks: Uint8Array.from(masks, toByte) };
});

import { hash3 } from "../../../core/random";
import { bakedOnce } from "./bakeCells";
import { modernCellPainters } from "./modernPainters";

/** The mask tells glass, windows that may be lit, warm lamps and red signal lights. */
export const bakeModernAtlas = bakedOnce(
  Object.values(modernCellPainters).map((paint) => (u, v, x, y) => paint(u, v, (hash3(x, y, 1) - 0.5) * 0.025)), 4,
);

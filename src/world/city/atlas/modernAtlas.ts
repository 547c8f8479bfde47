import { hash3 } from "../../../core/random";
import { Painting } from "../../files/bakes/painting";
import { bakeCells, type BakedCells, type PaintCell, toByte } from "./bakeCells";
import { modernCellPainters } from "./modernPainters";

const cells = Object.values(modernCellPainters).map(
  (paint): PaintCell =>
    (u, v, x, y) =>
      paint(u, v, (hash3(x, y, 1) - 0.5) * 0.025),
);

/**
 * Pictures of all cells for modern buildings. Channels of the mask: glass, windows that may be lit, warm lamps and red
 * signal lights.
 */
export const modernPictures = new Painting<BakedCells>("modern buildings", function* () {
  const { colours, masks } = yield* bakeCells(cells, 4);
  const bytes = new Uint8Array(masks.length);
  const perCell = masks.length / cells.length;
  for (let from = 0; from < masks.length; from += perCell) {
    bytes.set(Uint8Array.from(masks.subarray(from, from + perCell), toByte), from);
    yield;
  }
  return { colours, masks: bytes };
});

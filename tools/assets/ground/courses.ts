import { fract } from "../../../src/core/numbers";
import { chance } from "../kit/chance";

/** One stone, tile or board of a row. */
export interface Piece {
  /** Place within the piece, 0 to 1: from its left edge, and from its lower one. */
  x: number;
  y: number;
  /** Distance to the piece's nearest edge, as a share of the picture's width. */
  edge: number;
  /** Random number from 0 to 1, the same all over the piece. */
  id: number;
}

interface CourseForm {
  /** Number of pieces in a row, and number of rows. */
  across: number;
  rows: number;
  /** How much widths and heights of the pieces differ, 0 to 0.8. */
  uneven?: number;
  /** How far a row starts from the one below, in pieces; by chance if not given. */
  shift?: number;
}

/**
 * Lays rows of pieces that repeat, and returns a function that finds the piece at a place. `v` counts upwards, since
 * photos lie on walls and roofs with their first row of pixels lowest. All calls return the same object, filled anew.
 */
export function courses(
  seed: string,
  { across, rows, uneven = 0, shift }: CourseForm,
): (u: number, v: number) => Readonly<Piece> {
  const draw = chance(seed);
  const edges = (count: number) => {
    const sizes = Array.from({ length: count }, () => 1 + uneven * draw.between(-1, 1));
    const total = sizes.reduce((sum, size) => sum + size, 0);
    let sum = 0;
    return [0, ...sizes.map((size) => (sum += size) / total)];
  };
  const levels = edges(rows);
  const lines = Array.from({ length: rows }, (_, row) => ({
    start: shift === undefined ? draw() : (row * shift) / across,
    joints: edges(across),
    ids: Array.from({ length: across }, draw),
  }));
  const piece: Piece = { x: 0, y: 0, edge: 0, id: 0 };
  const within = (list: readonly number[], at: number) => {
    let i = Math.min(list.length - 2, Math.floor(at * (list.length - 1)));
    while (at < list[i]) i--;
    while (at >= list[i + 1]) i++;
    return i;
  };
  return (u, v) => {
    // Moved a little, so that no joint lies on the picture's edge, where it would look like a seam.
    const up = fract(v + 0.4 / rows);
    const row = within(levels, up);
    const { start, joints, ids } = lines[row];
    const along = fract(u + start + 0.3 / across);
    const column = within(joints, along);
    const [left, right, low, high] = [joints[column], joints[column + 1], levels[row], levels[row + 1]];
    piece.x = (along - left) / (right - left);
    piece.y = (up - low) / (high - low);
    piece.edge = Math.min(along - left, right - along, up - low, high - up);
    piece.id = ids[column];
    return piece;
  };
}

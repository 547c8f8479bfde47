import { ModernCell } from "../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";

type Stroke = readonly [ax: number, ay: number, bx: number, by: number];

/** 0.6 wide and 1 high. */
const letters: Readonly<Record<string, readonly Stroke[]>> = {
  A: [[0, 0, 0.3, 1], [0.3, 1, 0.6, 0], [0.13, 0.35, 0.47, 0.35]],
  B: [[0, 0, 0, 1], [0, 1, 0.52, 1], [0, 0.52, 0.58, 0.52], [0, 0, 0.58, 0], [0.52, 1, 0.52, 0.52], [0.58, 0.52, 0.58, 0]],
  F: [[0, 0, 0, 1], [0, 1, 0.58, 1], [0, 0.52, 0.45, 0.52]],
  H: [[0, 0, 0, 1], [0.6, 0, 0.6, 1], [0, 0.5, 0.6, 0.5]],
  N: [[0, 0, 0, 1], [0, 1, 0.6, 0], [0.6, 0, 0.6, 1]],
  O: [[0, 0, 0, 1], [0, 1, 0.6, 1], [0.6, 1, 0.6, 0], [0.6, 0, 0, 0]],
  P: [[0, 0, 0, 1], [0, 1, 0.58, 1], [0.58, 1, 0.58, 0.48], [0.58, 0.48, 0, 0.48]],
  T: [[0, 1, 0.6, 1], [0.3, 1, 0.3, 0]],
  U: [[0, 1, 0, 0], [0, 0, 0.6, 0], [0.6, 0, 0.6, 1]],
};
const advance = 0.95;

/** Letters that light up at night, around x = 0 of the frame. They stand on y and look along z. */
export function signLetters(builder: AtlasMeshBuilder, text: string, y: number, z: number, heightM: number): void {
  const lit = modernCellSpec(ModernCell.WARM, 1);
  const [thickM, firstX] = [0.17 * heightM, -heightM * (advance * (text.length - 1) + 0.6) / 2];
  for (const [i, letter] of text.split("").entries()) {
    const x = firstX + i * advance * heightM;
    for (const [ax, ay, bx, by] of letters[letter]) {
      // Ends overlap, so that corners are closed.
      const over = 0.5 * thickM / Math.hypot(bx - ax, by - ay);
      const [dx, dy] = [over * (bx - ax), over * (by - ay)];
      builder.beam([x + ax * heightM - dx, y + ay * heightM - dy, z], [x + bx * heightM + dx, y + by * heightM + dy, z], thickM, thickM, 0xFFFFFF, lit, true);
    }
  }
}

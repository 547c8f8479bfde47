import { ModernCell } from "../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { strokeLetters, wordLetters, wordWidth } from "../mesh/strokeLetters";

/** Letters that light up at night, centred on x = 0 of the frame. They stand at the height `y` and face +z. */
export function signLetters(builder: AtlasMeshBuilder, text: string, y: number, z: number, heightM: number): void {
  const lit = modernCellSpec(ModernCell.WARM, 1);
  const [thickM, firstX] = [0.17 * heightM, (-heightM * wordWidth(text)) / 2];
  for (const [letter, left] of wordLetters(text)) {
    const x = firstX + left * heightM;
    for (const [ax, ay, bx, by] of strokeLetters[letter]) {
      // Ends overlap, so that corners are closed.
      const over = (0.5 * thickM) / Math.hypot(bx - ax, by - ay);
      const [dx, dy] = [over * (bx - ax), over * (by - ay)];
      builder.beam(
        [x + ax * heightM - dx, y + ay * heightM - dy, z],
        [x + bx * heightM + dx, y + by * heightM + dy, z],
        thickM,
        thickM,
        0xffffff,
        lit,
        true,
      );
    }
  }
}

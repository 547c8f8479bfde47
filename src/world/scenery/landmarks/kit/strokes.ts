import type { Point } from "../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { landmarkTiles } from "./landmarkPalette";

type Line = readonly (readonly [x: number, y: number])[];

/** Painted lines on a face that looks along z. */
export function paintStrokes(b: StoneMeshBuilder, lines: readonly Line[], x: number, y: number, z: number, size: number, widthM: number, colour: number): void {
  const half = widthM / 2;
  for (const line of lines) {
    for (let i = 1; i < line.length; i++) {
      const [[ax, ay], [bx, by]] = [line[i - 1], line[i]];
      const length = Math.hypot(bx - ax, by - ay);
      const [ux, uy] = [half * (bx - ax) / length, half * (by - ay) / length];
      // A little longer than the line, so that bends are closed.
      const at = (cx: number, cy: number, along: number, aside: number): Point => [x + size * cx + 0.6 * along * ux - aside * uy, y + size * cy + 0.6 * along * uy + aside * ux, z];
      b.poly([at(ax, ay, -1, -1), at(bx, by, 1, -1), at(bx, by, 1, 1), at(ax, ay, -1, 1)], colour, landmarkTiles.plain, { inside: [x, y, z - 1], vary: 0 });
    }
  }
}

const six: Line = [[0.5, 1], [0.2, 0.75], [0.02, 0.4], [0.02, 0.2], [0.17, 0], [0.43, 0], [0.58, 0.2], [0.58, 0.38], [0.43, 0.56], [0.17, 0.56], [0.03, 0.4]];
const glyphs: Readonly<Record<string, readonly Line[]>> = {
  0: [[[0, 0.25], [0, 0.75], [0.15, 1], [0.45, 1], [0.6, 0.75], [0.6, 0.25], [0.45, 0], [0.15, 0], [0, 0.25]]],
  1: [[[0.1, 0.78], [0.36, 1], [0.36, 0]]],
  2: [[[0, 0.78], [0.15, 1], [0.45, 1], [0.6, 0.8], [0.58, 0.6], [0, 0], [0.6, 0]]],
  3: [[[0, 0.85], [0.15, 1], [0.43, 1], [0.57, 0.85], [0.57, 0.68], [0.43, 0.53], [0.22, 0.53]], [[0.43, 0.53], [0.6, 0.37], [0.6, 0.18], [0.45, 0], [0.15, 0], [0, 0.16]]],
  4: [[[0.46, 0], [0.46, 1], [0, 0.28], [0.62, 0.28]]],
  5: [[[0.56, 1], [0.07, 1], [0.03, 0.54], [0.4, 0.58], [0.6, 0.42], [0.6, 0.18], [0.42, 0], [0.15, 0], [0, 0.12]]],
  6: [six],
  7: [[[0, 1], [0.6, 1], [0.2, 0]]],
  8: [
    [[0.16, 0.53], [0.03, 0.68], [0.03, 0.85], [0.17, 1], [0.43, 1], [0.57, 0.85], [0.57, 0.68], [0.44, 0.53], [0.16, 0.53], [0, 0.36], [0, 0.18], [0.15, 0], [0.45, 0], [0.6, 0.18], [0.6, 0.36], [0.44, 0.53]],
  ],
  9: [six.map(([x, y]) => [0.6 - x, 1 - y] as const)],
  m: [[[0, 0], [0, 0.62]], [[0, 0.5], [0.12, 0.62], [0.26, 0.62], [0.36, 0.48], [0.36, 0]], [[0.36, 0.5], [0.48, 0.62], [0.62, 0.62], [0.72, 0.48], [0.72, 0]]],
};
const advance: Readonly<Record<string, number>> = { " ": 0.3, m: 0.72 };
const gap = 0.22;

/** A number of metres, in painted figures around `x`. */
export function paintMetres(b: StoneMeshBuilder, metres: number, x: number, y: number, z: number, heightM: number, colour: number): void {
  paintFigures(b, `${Math.round(metres)} m`, x, y, z, heightM, colour);
}

/** Figures around `x`. */
export function paintFigures(b: StoneMeshBuilder, text: string, x: number, y: number, z: number, heightM: number, colour: number): void {
  const widthOf = (sign: string) => advance[sign] ?? 0.6;
  let at = x - heightM * (text.split("").reduce((sum, sign) => sum + widthOf(sign) + gap, -gap)) / 2;
  for (const sign of text) {
    paintStrokes(b, glyphs[sign] ?? [], at, y, z, heightM, 0.15 * heightM, colour);
    at += heightM * (widthOf(sign) + gap);
  }
}

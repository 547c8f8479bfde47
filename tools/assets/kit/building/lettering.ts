import type { Point } from "../vectors";
import type { Structure } from "./structure";

type Stroke = readonly [fromX: number, fromY: number, toX: number, toY: number];

type Corner = readonly [x: number, y: number];

/** As a sign painter cuts them out of paper: few straight strokes, 0 to 1 across and up. */
const glyphs: Readonly<Record<string, readonly Stroke[]>> = {
  A: [[0, 0, 0.5, 1], [0.5, 1, 1, 0], [0.2, 0.32, 0.8, 0.32]],
  B: [[0, 0, 0, 1], [0, 1, 0.8, 1], [0.8, 1, 0.8, 0.54], [0, 0.54, 1, 0.54], [1, 0.54, 1, 0], [0, 0, 1, 0]],
  C: [[0, 1, 1, 1], [0, 0, 0, 1], [0, 0, 1, 0]],
  D: [[0, 0, 0, 1], [0, 1, 0.55, 1], [0.55, 1, 1, 0.6], [1, 0.6, 1, 0.4], [1, 0.4, 0.55, 0], [0, 0, 0.55, 0]],
  E: [[0, 0, 0, 1], [0, 1, 1, 1], [0, 0.52, 0.8, 0.52], [0, 0, 1, 0]],
  F: [[0, 0, 0, 1], [0, 1, 1, 1], [0, 0.52, 0.8, 0.52]],
  G: [[0, 1, 1, 1], [0, 0, 0, 1], [0, 0, 1, 0], [1, 0, 1, 0.48], [0.5, 0.48, 1, 0.48]],
  H: [[0, 0, 0, 1], [1, 0, 1, 1], [0, 0.5, 1, 0.5]],
  I: [[0.5, 0, 0.5, 1]],
  L: [[0, 0, 0, 1], [0, 0, 1, 0]],
  M: [[0, 0, 0, 1], [0, 1, 0.5, 0.3], [0.5, 0.3, 1, 1], [1, 0, 1, 1]],
  N: [[0, 0, 0, 1], [0, 1, 1, 0], [1, 0, 1, 1]],
  O: [[0, 0, 0, 1], [0, 1, 1, 1], [1, 0, 1, 1], [0, 0, 1, 0]],
  P: [[0, 0, 0, 1], [0, 1, 1, 1], [1, 1, 1, 0.46], [0, 0.46, 1, 0.46]],
  R: [[0, 0, 0, 1], [0, 1, 1, 1], [1, 1, 1, 0.48], [0, 0.48, 1, 0.48], [0.4, 0.48, 1, 0]],
  S: [[0, 1, 1, 1], [0, 0.54, 0, 1], [0, 0.54, 1, 0.5], [1, 0, 1, 0.5], [0, 0, 1, 0]],
  T: [[0.5, 0, 0.5, 1], [0, 1, 1, 1]],
  U: [[0, 0, 0, 1], [1, 0, 1, 1], [0, 0, 1, 0]],
  W: [[0, 1, 0.25, 0], [0.25, 0, 0.5, 0.8], [0.5, 0.8, 0.75, 0], [0.75, 0, 1, 1]],
  1: [[0.6, 0, 0.6, 1], [0.6, 1, 0.15, 0.72]],
  2: [[0, 1, 1, 1], [1, 1, 1, 0.58], [1, 0.58, 0, 0], [0, 0, 1, 0]],
  3: [[0, 1, 1, 1], [1, 0, 1, 1], [0, 0, 1, 0], [0.3, 0.54, 1, 0.54]],
  4: [[0.7, 0, 0.7, 1], [0.7, 1, 0, 0.3], [0, 0.3, 1, 0.3]],
  7: [[0, 1, 1, 1], [1, 1, 0.3, 0]],
  " ": [],
};

interface Lettering {
  /** Middle of the line's foot, in the frame of what it stands on. */
  at: Point;
  height: number;
  /** It shrinks until it fits. */
  room: number;
  shade?: number;
}

/** Each stroke's four corners, anticlockwise, around the middle of the line's foot. The line shrinks until it fits into `room`. */
export function strokesOf(text: string, room: number, height: number): Corner[][] {
  // Letters and the gaps between them, as shares of their height.
  const [letter, step] = [0.58, 0.86];
  const lineM = (text.length - 1) * step + letter;
  const size = Math.min(height, room / lineM);
  const half = 0.085 * size;
  return text.split("").flatMap((sign, i) => {
    const left = size * (i * step - lineM / 2);
    return glyphs[sign].map(([fromX, fromY, toX, toY]): Corner[] => {
      const [from, to] = [[left + fromX * letter * size, half + fromY * (size - 2 * half)], [left + toX * letter * size, half + toY * (size - 2 * half)]];
      const lengthM = Math.hypot(to[0] - from[0], to[1] - from[1]);
      const [alongX, alongY] = [(to[0] - from[0]) / lengthM * half, (to[1] - from[1]) / lengthM * half];
      return [
        [from[0] - alongX + alongY, from[1] - alongY - alongX], [to[0] + alongX + alongY, to[1] + alongY - alongX],
        [to[0] + alongX - alongY, to[1] + alongY + alongX], [from[0] - alongX - alongY, from[1] - alongY + alongX],
      ];
    });
  });
}

/** Painted words: capitals and the digits that signs need. */
export function lettering<Material extends string>(structure: Structure<Material>, material: Material, text: string, { at: [x, y, z], height, room, shade = 0.4 }: Lettering): void {
  for (const corners of strokesOf(text, room, height)) structure.face(material, corners.map(([across, up]): Point => [x + across, y + up, z]), shade);
}

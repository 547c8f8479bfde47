import { BoxGeometry, type BufferGeometry } from "three";
import { composeMatrix, paintGeometry } from "../eggShapes";

const lit: Readonly<Record<string, string>> = {
  0: "abcdef",
  1: "bc",
  2: "abged",
  3: "abgcd",
  4: "fgbc",
  5: "afgcd",
  6: "afgedc",
  7: "abc",
  8: "abcdefg",
  9: "abcdfg",
  ",": ",",
};

export interface DigitsPlace {
  x: number;
  y: number;
  z: number;
  height: number;
  colour: number;
}

/** A digit or a comma of thin bars, its lower left corner at x and y. */
function drawSegmentDigit(parts: BufferGeometry[], character: string, { x, y, z, height, colour }: DigitsPlace): void {
  const width = 0.55 * height;
  const line = 0.13 * height;
  const half = height / 2;
  const bars: Readonly<Record<string, readonly [x: number, y: number, width: number, height: number]>> = {
    a: [width / 2, height - line / 2, width, line],
    g: [width / 2, half, width, line],
    d: [width / 2, line / 2, width, line],
    f: [line / 2, 1.5 * half, line, half],
    b: [width - line / 2, 1.5 * half, line, half],
    e: [line / 2, half / 2, line, half],
    c: [width - line / 2, half / 2, line, half],
    ",": [line / 2, 0.3 * line, line, 1.6 * line],
  };
  for (const name of lit[character] ?? "") {
    const [atX, atY, wide, high] = bars[name];
    parts.push(paintGeometry(new BoxGeometry(wide, high, 0.02), colour, composeMatrix(x + atX, y + atY, z)));
  }
}

/** Draws a text whose middle lies at the place's x. */
export function drawSegmentText(parts: BufferGeometry[], text: string, pitch: number, place: DigitsPlace): void {
  const width = (text.length - 1) * pitch + 0.55 * place.height;
  for (let i = 0; i < text.length; i++)
    drawSegmentDigit(parts, text[i], { ...place, x: place.x - width / 2 + i * pitch });
}

import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";

/** Width of each picture in texels. Its mask is half as wide. */
export const cellPx = 256;

/**
 * One texel, all values from 0 to 1: red, green and blue in sRGB, how much it takes on the building's colour, then the
 * channels of the mask. Painters fill the same list again and again, as there are millions of texels.
 */
export type Texel = ArrayLike<number>;

/** `u` runs to the right and `v` up, both from 0 to 1. `x` and `y` count texels, for grain. */
export type PaintCell = (u: number, v: number, x: number, y: number) => Texel;

/** A picture for each cell, one after another. */
export interface BakedCells {
  colours: Uint8Array;
  masks: Uint8Array;
}

/** Paints all cells. `channels` is how many numbers each texel of the mask has, from 0 to 1. */
export function* bakeCells(
  cells: readonly PaintCell[],
  channels: number,
): Steps<{ colours: Uint8Array; masks: Float32Array }> {
  const colours = new Uint8Array(cells.length * 4 * cellPx ** 2);
  const masks = new Float32Array(cells.length * channels * (cellPx / 2) ** 2);
  let at = 0;
  for (const [cell, paint] of cells.entries()) {
    for (let y = 0; y < cellPx; y += 2) {
      const maskRow = (((cell * cellPx + y) / 2) * channels * cellPx) / 2;
      for (let row = y; row < y + 2; row++) {
        for (let x = 0; x < cellPx; x++) {
          const texel = paint((x + 0.5) / cellPx, (row + 0.5) / cellPx, x, row);
          for (let i = 0; i < 4; i++) colours[at++] = toByte(texel[i]);
          for (let i = 0; i < channels; i++) masks[maskRow + channels * (x >> 1) + i] += texel[4 + i] / 4;
        }
      }
      yield;
    }
  }
  return { colours, masks };
}

export const toByte = (share: number): number => clamp(Math.round(255 * share), 0, 255);

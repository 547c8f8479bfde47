import type { Steps } from "../../../../core/steps";
import { hash3 } from "../../../../core/random";
import { clamp } from "../../../../core/numbers";
import { normalsFromHeight } from "../../../files/bakes/normalMap";
import { Painting } from "../../../files/bakes/painting";
import { stoneCellNames } from "../stoneCells";
import { cellPainters } from "./cellPainters";
import { foil } from "./shapes";

/** Size of each cell, in texels. */
export const cellPx = 128;
const reliefStrength = 2.2;

/**
 * One picture for each cell, in the order of `stoneCellNames`. The alpha of `colours` is 255 where there is stone, that
 * of `normals` where windows are lit at night.
 */
interface PaintedCells {
  colours: Uint8Array;
  normals: Uint8Array;
}

const toByte = (share: number): number => clamp(Math.round(255 * share), 0, 255);

/** All that stone is drawn with. */
export const stonePictures = new Painting("stone", function* () {
  return { ...(yield* paintCells()), tracery: yield* paintTracery() };
});

function* paintCells(): Steps<PaintedCells> {
  const bytes = 4 * cellPx * cellPx;
  const colours = new Uint8Array(stoneCellNames.length * bytes);
  const normals = new Uint8Array(colours.length);
  let at = 0;
  for (const name of stoneCellNames) {
    const { extent, paint } = cellPainters[name];
    const samples = 2 * Math.ceil(extent);
    const start = at;
    // Height of the relief. It is 0 in glass and openings, which lie deep.
    const height = new Float32Array(cellPx * cellPx);
    const lamps = new Uint8Array(cellPx * cellPx);
    for (let row = 0, k = 0; row < cellPx; row++) {
      for (let column = 0; column < cellPx; column++, k++, at += 4) {
        let [red, green, blue, stones, lit] = [0, 0, 0, 0, 0];
        for (let i = 0; i < samples; i++) {
          const { r, g, b, isStone, isLit } = paint(
            (column + ((i % 2) + 0.5) / 2) / cellPx,
            ((row + (i + 0.5) / samples) / cellPx) * extent,
          );
          red += r / samples;
          green += g / samples;
          blue += b / samples;
          if (isStone) stones += 1 / samples;
          if (isLit) lit += 1 / samples;
        }
        colours[at] = toByte(red);
        colours[at + 1] = toByte(green);
        colours[at + 2] = toByte(blue);
        colours[at + 3] = toByte(stones);
        lamps[k] = toByte(lit);
        if (stones > 0.5) height[k] = Math.min(1, (red + green + blue) / 3);
      }
      yield;
    }
    normals.set(yield* normalsFromHeight(height, cellPx, reliefStrength), start);
    for (let k = 0; k < lamps.length; k++) normals[start + 4 * k + 3] = lamps[k];
  }
  return { colours, normals };
}

/** Pierced stone that repeats: holes of four leaves, and round ones between them. */
export function* paintTracery(): Steps<Uint8Array> {
  const bytes = new Uint8Array(4 * cellPx * cellPx);
  for (let y = 0, at = 0; y < cellPx; y++) {
    for (let x = 0; x < cellPx; x++, at += 4) {
      const [u, v] = [(x + 0.5) / cellPx, (y + 0.5) / cellPx];
      const toHole = Math.min(
        foil(u - 0.5, v - 0.5, 4, 0.15, 0.15, 0),
        Math.hypot(Math.min(u, 1 - u), Math.min(v, 1 - v)) - 0.17,
      );
      const tone = toHole > -0.004 && toHole < 0.03 ? 0.55 + 10 * toHole : 0.9 + (hash3(x, y, 5) - 0.5) * 0.06;
      bytes.fill(toByte(tone), at, at + 3);
      bytes[at + 3] = toHole < 0 ? 0 : 255;
    }
    yield;
  }
  return bytes;
}

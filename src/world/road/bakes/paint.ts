import { clamp } from "../../../core/numbers";
import { Painting } from "../../files/bakes/painting";
import { tileNoise } from "../../files/bakes/tileNoise";
import { hash3 } from "../../space/random";

export const paintMaskWidth = 128;
export const paintMaskHeight = 512;
export const grainSize = 256;

/**
 * Draws a worn stripe over the middle third of each half: dashes in the left half, a solid line in the right one. Alpha
 * is the paint.
 */
export function bakePaintMask(wear: number): Uint8Array {
  const half = paintMaskWidth / 2;
  return pixels(paintMaskWidth, paintMaskHeight, (x, y) => {
    const u = ((x % half) + 0.5) / half;
    const v = (y + 0.5) / paintMaskHeight;
    let paint = clamp(Math.min(u - 1 / 3, 2 / 3 - u) * half + 0.5, 0, 1);
    if (x < half) paint *= clamp((Math.min(v, 1 / 3 - v) * paintMaskHeight) / 1.5 + 0.5, 0, 1);
    const rubbed = tileNoise(x / 3, y / 3, paintMaskWidth / 3, paintMaskHeight / 3, 4242);
    const chipped = tileNoise(x / 1.2, y / 1.2, 0, 0, 4343) > 0.8 ? 0.5 : 0;
    return [0.88 + 0.12 * tileNoise(x / 8, y / 8, 16, 64, 4444), paint * (1 - wear * (0.35 * rubbed + chipped))];
  });
}

/** Picture of worn paint, for the markings of all roads. */
export const paintMask = new Painting("paint", function* () {
  yield;
  return bakePaintMask(0.3);
});

/** Draws the fine grain of asphalt, for where no photo shows it. */
export function grainNoiseImage(): Uint8Array {
  return pixels(grainSize, grainSize, (x, y) => {
    const fine = tileNoise(x / 1.5, y / 1.5, grainSize / 1.5, grainSize / 1.5, 51);
    const coarse = tileNoise(x / 6, y / 6, grainSize / 6, grainSize / 6, 52);
    const fleck = hash3(x, y, 53) > 0.94 ? 0.18 : 0;
    return [0.42 + (fine - 0.5) * 0.22 + (coarse - 0.5) * 0.12 + fleck - 0.01, 1];
  });
}

function pixels(
  width: number,
  height: number,
  texel: (x: number, y: number) => [grey: number, alpha: number],
): Uint8Array {
  const bytes = new Uint8Array(4 * width * height);
  for (let k = 0; k < width * height; k++) {
    const [grey, alpha] = texel(k % width, Math.floor(k / width)).map((value) => Math.round(255 * clamp(value, 0, 1)));
    bytes.fill(grey, 4 * k, 4 * k + 3);
    bytes[4 * k + 3] = alpha;
  }
  return bytes;
}

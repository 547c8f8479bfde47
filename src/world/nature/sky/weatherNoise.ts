import { DataTexture, LinearFilter, LinearMipmapLinearFilter, RepeatWrapping } from "three";
import { lerp, smoothUnit } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { hash3 } from "../../routes/random";

const size = 256;

/** Adds noise of so many cells across the texture, whose edges join. */
function addOctave(sum: Float32Array, cells: number, seed: number, weight: number): void {
  const corners = Float32Array.from({ length: cells * cells }, (_, i) => hash3(i % cells, Math.floor(i / cells), seed));
  const cellOf = Array.from({ length: size }, (_, i) => Math.floor(i * cells / size));
  const shareOf = Array.from({ length: size }, (_, i) => smoothUnit(i * cells / size - cellOf[i]));
  for (let row = 0; row < size; row++) {
    const above = cellOf[row] * cells;
    const below = (cellOf[row] + 1) % cells * cells;
    for (let column = 0; column < size; column++) {
      const left = cellOf[column];
      const right = (left + 1) % cells;
      const share = shareOf[column];
      const top = corners[above + left] + (corners[above + right] - corners[above + left]) * share;
      const bottom = corners[below + left] + (corners[below + right] - corners[below + left]) * share;
      sum[row * size + column] += weight * lerp(top, bottom, shareOf[row]);
    }
  }
}

/** Red, green and blue hold ever finer noise. */
function makeNoise(): Uint8Array<ArrayBuffer> {
  const texels = new Uint8Array(4 * size * size).fill(255);
  const channels = [{ cells: 4, seed: 101 }, { cells: 8, seed: 202 }, { cells: 16, seed: 303 }];
  for (const [channel, { cells, seed }] of channels.entries()) {
    const sum = new Float32Array(size * size);
    for (let k = 0; k < 4; k++) addOctave(sum, cells * 2 ** k, seed + 17 * k, 0.5 ** (k + 1) / 0.9375);
    sum.forEach((value, i) => { texels[4 * i + channel] = Math.round(255 * clamp((value - 0.5) * 1.7 + 0.5, 0, 1)); });
  }
  return texels;
}

let noise: Uint8Array<ArrayBuffer> | undefined;

/** The same for the whole program; made when first asked for. */
export const weatherNoiseData = (): Uint8Array<ArrayBuffer> => noise ??= makeNoise();

/** What clouds, fog and the moon are drawn from. Whoever takes one disposes it. */
export function weatherNoiseTexture(): DataTexture {
  const texture = new DataTexture(weatherNoiseData(), size, size);
  return Object.assign(texture, {
    wrapS: RepeatWrapping, wrapT: RepeatWrapping, magFilter: LinearFilter, minFilter: LinearMipmapLinearFilter, generateMipmaps: true, needsUpdate: true,
  });
}

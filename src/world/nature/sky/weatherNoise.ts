import { DataTexture, LinearFilter, LinearMipmapLinearFilter, RepeatWrapping } from "three";
import { clamp } from "../../../core/numbers";
import { noiseField } from "../../terrain/surface/periodicNoise";

const size = 256;

/** Red, green and blue hold ever finer noise. */
function makeNoise(): Uint8Array<ArrayBuffer> {
  const texels = new Uint8Array(4 * size * size).fill(255);
  const channels = [
    { frequency: 4, seed: 101 },
    { frequency: 8, seed: 202 },
    { frequency: 16, seed: 303 },
  ];
  for (const [channel, shape] of channels.entries()) {
    const field = noiseField(size, { ...shape, octaves: 4 });
    field.forEach((value, i) => {
      texels[4 * i + channel] = Math.round(255 * clamp((value - 0.5) * 1.7 + 0.5, 0, 1));
    });
  }
  return texels;
}

let noise: Uint8Array<ArrayBuffer> | undefined;

/** Texels of the noise, made when first asked for and then shared by the whole program. */
export const weatherNoiseData = (): Uint8Array<ArrayBuffer> => (noise ??= makeNoise());

/** Makes the texture from which clouds, fog and the moon are drawn. The caller disposes of it. */
export function weatherNoiseTexture(): DataTexture {
  const texture = new DataTexture(weatherNoiseData(), size, size);
  return Object.assign(texture, {
    wrapS: RepeatWrapping,
    wrapT: RepeatWrapping,
    magFilter: LinearFilter,
    minFilter: LinearMipmapLinearFilter,
    generateMipmaps: true,
    needsUpdate: true,
  });
}

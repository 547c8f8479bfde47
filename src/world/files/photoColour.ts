import { type LinearColour, srgbToLinear } from "../../core/colour";

const linearOfByte = Float64Array.from({ length: 256 }, (_, byte) => srgbToLinear(byte / 255));
const samplePx = 32;

/**
 * Mean linear colour of a picture, given as red, green, blue and alpha bytes. For a large one, reading every fourth
 * pixel or so is enough.
 */
export function meanColour(bytes: ArrayLike<number>, every = 1, isSrgb = true): LinearColour {
  const sum: LinearColour = [0, 0, 0];
  let count = 0;
  for (let at = 0; at < bytes.length; at += 4 * every, count++) {
    for (let channel = 0; channel < 3; channel++)
      sum[channel] += isSrgb ? linearOfByte[bytes[at + channel]] : bytes[at + channel] / 255;
  }
  return sum.map((total) => total / count) as LinearColour;
}

/** Mean linear colour of a photo; undefined where no canvas can read it. */
export function imageMeanColour(image: HTMLImageElement): LinearColour | undefined {
  const context =
    globalThis.document === undefined
      ? null
      : Object.assign(document.createElement("canvas"), { width: samplePx, height: samplePx }).getContext("2d", {
          willReadFrequently: true,
        });
  if (!context) return undefined;
  context.drawImage(image, 0, 0, samplePx, samplePx);
  return meanColour(context.getImageData(0, 0, samplePx, samplePx).data);
}

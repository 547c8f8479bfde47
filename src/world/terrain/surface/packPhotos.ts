import { type DataTexture, Vector3, Vector4 } from "three";
import { type LinearColour, linearColour, luminance } from "../../../core/colour";
import { sleep } from "../../../core/sleep";
import { meanColour } from "../../files/photoColour";
import { makeDataTexture } from "../../files/bakes/bakedTextures";
import type { ReadPhoto } from "./photoBytes";

/** Up to four photos, one in each channel as brightness. */
export interface PackLayer {
  tex: DataTexture;
  /** Mean brightness of each channel, 0.02 to 1; 1 without a photo. */
  mean: Vector4;
}

/** A photo in its own colours. */
export interface PhotoEntry {
  map: DataTexture;
  normal?: DataTexture;
  /** Mean colour as linear light. */
  rgb: LinearColour;
}

/** Packs photos into one texture. A photo that fails leaves its channel white; undefined when all of them fail. */
export async function packGreyLayers(
  read: ReadPhoto,
  files: readonly string[],
  size: number,
): Promise<PackLayer | undefined> {
  const photos = await Promise.all(files.map((file) => read(file, size)));
  if (!photos.some(Boolean)) return undefined;
  const packed = new Uint8Array(4 * size * size).fill(255);
  const mean = new Vector4(1, 1, 1, 1);
  for (const [channel, photo] of photos.entries()) {
    if (!photo) continue;
    let sum = 0;
    for (let k = 0; k < packed.length; k += 4) sum += packed[k + channel] = Math.round(brightness(photo, k));
    mean.setComponent(channel, Math.max(0.02, sum / (size * size) / 255));
    // Each takes several milliseconds: let a frame pass.
    await sleep(0);
  }
  return { tex: photoTexture(packed, size), mean };
}

/** Packs two normal maps into one texture, without their blue channels. */
export async function packNormalPair(
  read: ReadPhoto,
  file: string,
  secondFile: string | undefined,
  size: number,
): Promise<DataTexture | undefined> {
  const [first, second] = await Promise.all([
    read(file, size),
    secondFile === undefined ? undefined : read(secondFile, size),
  ]);
  if (!first) return undefined;
  const packed = new Uint8Array(4 * size * size).fill(128);
  for (let k = 0; k < packed.length; k += 4) {
    packed[k] = first[k];
    packed[k + 1] = first[k + 1];
    if (!second) continue;
    packed[k + 2] = second[k];
    packed[k + 3] = second[k + 1];
  }
  return photoTexture(packed, size);
}

/** A contrast above 1 moves bright and dark places away from the photo's mean. */
export async function loadPhoto(
  read: ReadPhoto,
  file: string,
  size: number,
  isSrgb: boolean,
  contrast = 1,
): Promise<PhotoEntry | undefined> {
  const photo = await read(file, size);
  if (!photo) return undefined;
  if (contrast !== 1) addContrast(photo, contrast);
  return { map: photoTexture(new Uint8Array(photo.buffer), size, isSrgb), rgb: meanColour(photo, 4) };
}

/** Factors that tint a photo without changing its brightness. */
export function tintVector(tint: number | undefined): Vector3 {
  if (tint === undefined) return new Vector3(1, 1, 1);
  const colour = linearColour(tint);
  return new Vector3(...colour).divideScalar(Math.max(0.02, luminance(colour)));
}

export function photoTexture(bytes: Uint8Array, size: number, isSrgb = false): DataTexture {
  const texture = makeDataTexture(bytes, size, size, isSrgb);
  texture.anisotropy = 8;
  return texture;
}

function brightness(photo: Uint8ClampedArray, k: number): number {
  return 0.2126 * photo[k] + 0.7152 * photo[k + 1] + 0.0722 * photo[k + 2];
}

function addContrast(photo: Uint8ClampedArray, contrast: number): void {
  let mean = 0;
  for (let k = 0; k < photo.length; k += 4) mean += brightness(photo, k) / (photo.length / 4);
  for (let k = 0; k < photo.length; k += 4) {
    const grey = brightness(photo, k);
    const factor = Math.max(0, mean + (grey - mean) * contrast) / Math.max(1, grey);
    for (let channel = 0; channel < 3; channel++) photo[k + channel] *= factor;
  }
}

import { type DataTexture, NoColorSpace, RepeatWrapping, SRGBColorSpace, Texture } from "three";
import { type LinearColour, luminance, srgbToLinear } from "../../../core/colour";
import { loadImage, settleWithin } from "../../assets";
import type { TexturePack } from "../../terrain/surface/texturePack";
import { baseTexturePack } from "../../terrain/surface/texturePacks";

/** Photos of asphalt and gravel. */
export interface RoadPhotos {
  asphalt: HTMLImageElement;
  asphaltNor: HTMLImageElement;
  gravel: HTMLImageElement;
  gravelNor: HTMLImageElement;
  /** Larger numbers stretch the gravel. */
  vergeScale: number;
  /** 0xRRGGBB */
  vergeTint?: number;
}

/** All or none: a photo without its normals, or beside a drawn one, looks wrong. */
export async function loadRoadPhotos({ asphalt, verge, scale }: TexturePack = baseTexturePack): Promise<RoadPhotos | undefined> {
  const files = [asphalt.map, asphalt.normal, verge.map, verge.normal];
  const images = await Promise.all(files.map((file) => settleWithin(loadImage(file), 10_000)));
  const [map, normal, gravel, gravelNor] = images;
  if (!map || !normal || !gravel || !gravelNor) return undefined;
  return { asphalt: map, asphaltNor: normal, gravel, gravelNor, vergeScale: scale.verge, vergeTint: verge.tint };
}

export function imageTexture(image: HTMLImageElement, isSrgb: boolean, repeatX: number, repeatY = repeatX): Texture {
  const texture = new Texture(image);
  texture.colorSpace = isSrgb ? SRGBColorSpace : NoColorSpace;
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.repeat.set(repeatX, repeatY);
  texture.anisotropy = 16;
  texture.needsUpdate = true;
  return texture;
}

const unknownMean: LinearColour = [0.15, 0.15, 0.15];

export function imageMeanColour(image: HTMLImageElement): LinearColour {
  const size = 32;
  const context = globalThis.document === undefined ? null
    : Object.assign(document.createElement("canvas"), { width: size, height: size }).getContext("2d", { willReadFrequently: true });
  if (!context) return unknownMean;
  context.drawImage(image, 0, 0, size, size);
  return meanColour(context.getImageData(0, 0, size, size).data, true, 1);
}

/** Brightness of an sRGB picture's bytes. */
export function meanLuminance(bytes: ArrayLike<number>): number {
  return luminance(bytes.length > 0 ? meanColour(bytes, true, 4) : unknownMean);
}

/** White for a texture whose bytes can't be read. */
export function textureMeanColour(texture: Texture | null): LinearColour {
  const bytes = (texture as DataTexture | null)?.image?.data;
  return bytes && bytes.length > 0 ? meanColour(bytes, texture!.colorSpace === SRGBColorSpace, 16) : [1, 1, 1];
}

function meanColour(bytes: ArrayLike<number>, isSrgb: boolean, every: number): LinearColour {
  const sum: LinearColour = [0, 0, 0];
  let count = 0;
  for (let at = 0; at < bytes.length; at += 4 * every, count++) {
    for (let channel = 0; channel < 3; channel++) sum[channel] += isSrgb ? srgbToLinear(bytes[at + channel] / 255) : bytes[at + channel] / 255;
  }
  return sum.map((total) => total / count) as LinearColour;
}

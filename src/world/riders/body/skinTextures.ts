import { Texture } from "three";
import { assetUrl } from "../../files/assetUrl";
import { currentQuality } from "../../quality/preset";
import type { RiderBodyModel } from "./riderBodyModel";

/**
 * Longest side of the skins of everybody else, in pixels: one's own back fills a quarter of the screen, others are
 * small.
 */
const othersPx = 512;

export const skinPx = (isOwn: boolean): number => (isOwn ? currentQuality().textureMax : othersPx);

export const modelSkin = ({ material: { map }, smallSkin }: RiderBodyModel, maxPx: number): Texture | null =>
  maxPx > othersPx ? map : (smallSkin ?? map);

const loads = new Map<string, Promise<Texture | undefined>>();

/**
 * Loads one of the skins beside the models, once in each size. Undefined when it is missing or no picture; then it
 * isn't tried again.
 */
export function loadSkinTexture(file: string, model: Texture, maxPx: number): Promise<Texture | undefined> {
  const key = `${file} ${maxPx}`;
  const known = loads.get(key);
  if (known) return known;
  const load = read(file, model, maxPx).catch(() => undefined);
  loads.set(key, load);
  return load;
}

async function read(file: string, model: Texture, maxPx: number): Promise<Texture> {
  const answer = await fetch(assetUrl(`models/${file}`));
  if (!answer.ok) throw new Error(`${file} is missing.`);
  const picture = await createImageBitmap(await answer.blob(), {
    imageOrientation: model.flipY ? "flipY" : "none",
    premultiplyAlpha: "none",
    colorSpaceConversion: "none",
  });
  const small = await shrunk(picture, maxPx);
  if (small !== picture) picture.close();
  return like(model, small);
}

/** Shrinks the model's own skin for everybody but the rider: the copy takes a quarter of the memory. */
export async function smallSkin(skin: Texture): Promise<Texture> {
  const picture = skin.image as ImageBitmap;
  const small = await shrunk(picture, othersPx);
  return small === picture ? skin : like(skin, small);
}

async function shrunk(picture: ImageBitmap, maxPx: number): Promise<ImageBitmap> {
  const { width, height } = picture;
  if (Math.max(width, height) <= maxPx) return picture;
  const scale = maxPx / Math.max(width, height);
  return createImageBitmap(picture, {
    resizeWidth: Math.round(width * scale),
    resizeHeight: Math.round(height * scale),
    resizeQuality: "high",
    premultiplyAlpha: "none",
    colorSpaceConversion: "none",
  });
}

function like(model: Texture, image: ImageBitmap): Texture {
  const { flipY, colorSpace, wrapS, wrapT, magFilter, minFilter, anisotropy, generateMipmaps } = model;
  const texture = Object.assign(new Texture(image), {
    flipY,
    colorSpace,
    wrapS,
    wrapT,
    magFilter,
    minFilter,
    anisotropy,
    generateMipmaps,
  });
  texture.needsUpdate = true;
  return texture;
}

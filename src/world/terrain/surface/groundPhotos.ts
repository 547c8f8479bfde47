import { RepeatWrapping, SRGBColorSpace, Texture } from "three";
import { luminance } from "../../../core/colour";
import { settleWithin } from "../../../core/settleWithin";
import { loadImage } from "../../files/assets";
import { imageMeanColour } from "../../files/photoColour";

const patienceMs = 10_000;

export interface GroundPhoto {
  tex: Texture;
  /** Mean luminance in linear light, at least 0.02. */
  lum: number;
}

/** A photo of the ground close by. Undefined when it is missing, broken or too slow. */
export async function loadGroundPhoto(file: string): Promise<GroundPhoto | undefined> {
  const image = await settleWithin(loadImage(file), patienceMs);
  if (!image) return undefined;
  const tex = new Texture(image);
  tex.wrapS = tex.wrapT = RepeatWrapping;
  tex.colorSpace = SRGBColorSpace;
  tex.anisotropy = 8;
  tex.needsUpdate = true;
  const mean = imageMeanColour(image);
  return { tex, lum: mean ? Math.max(0.02, luminance(mean)) : 0.5 };
}

import { NoColorSpace, RepeatWrapping, SRGBColorSpace, Texture } from "three";
import { luminance } from "../../../core/colour";
import { settleWithin } from "../../../core/settleWithin";
import { loadImage } from "../../files/assets";
import { imageMeanColour } from "../../files/photoColour";
import type { TexturePack } from "../../terrain/surface/texturePack";

const patienceMs = 12_000;
const tileM = 8;

/** Mean luminance of an image, never 0 because shaders divide by it. */
export function imageMeanLuminance(image: HTMLImageElement): number {
  const mean = imageMeanColour(image);
  return mean ? Math.max(0.02, luminance(mean)) : 0.5;
}

export interface IcePhotos {
  colours: Texture;
  normals: Texture;
  luminance: number;
  sizeM: number;
}

/** Loads the photos of a theme's ice. Undefined if there are none, or if one is missing or takes too long. */
export async function loadIcePhotos({ ice, scale }: TexturePack): Promise<IcePhotos | undefined> {
  if (!ice) return undefined;
  const load = (file: string) => settleWithin(loadImage(file), patienceMs);
  const [colours, normals] = await Promise.all([load(ice.map), load(ice.normal)]);
  if (!colours || !normals) return undefined;
  return {
    colours: tiled(colours, SRGBColorSpace),
    normals: tiled(normals, NoColorSpace),
    luminance: imageMeanLuminance(colours),
    sizeM: tileM * scale.ice,
  };
}

function tiled(image: HTMLImageElement, colorSpace: string): Texture {
  const texture = Object.assign(new Texture(image), {
    colorSpace,
    anisotropy: 8,
    wrapS: RepeatWrapping,
    wrapT: RepeatWrapping,
  });
  texture.needsUpdate = true;
  return texture;
}

import { type DataTexture, NoColorSpace, RepeatWrapping, SRGBColorSpace, Texture } from "three";
import { type LinearColour, luminance } from "../../../core/colour";
import { pageTurn } from "../../../core/inSlices";
import { settleWithin } from "../../../core/settleWithin";
import { loadImage } from "../../files/assets";
import { imageMeanColour, meanColour } from "../../files/photoColour";
import type { TexturePack } from "../../terrain/surface/texturePack";
import { baseTexturePack } from "../../terrain/surface/texturePacks";

const unknownMean: LinearColour = [0.15, 0.15, 0.15];

export interface RoadPhotos {
  asphalt: HTMLImageElement;
  asphaltNor: HTMLImageElement;
  gravel: HTMLImageElement;
  gravelNor: HTMLImageElement;
  asphaltMean: LinearColour;
  gravelMean: LinearColour;
  /** Larger numbers stretch the gravel. */
  vergeScale: number;
  /** 0xRRGGBB */
  vergeTint?: number;
}

/** Loads all photos or none: one without its normals, or beside a drawn one, looks wrong. */
export async function loadRoadPhotos({ asphalt, verge, scale }: TexturePack = baseTexturePack): Promise<
  RoadPhotos | undefined
> {
  const files = [asphalt.map, asphalt.normal, verge.map, verge.normal];
  const images = await Promise.all(files.map((file) => settleWithin(loadImage(file), 10_000)));
  const [map, normal, gravel, gravelNor] = images;
  if (!map || !normal || !gravel || !gravelNor) return undefined;
  // For its mean colour, each photo is decoded, which takes a while. The page gets its turn in between.
  const asphaltMean = imageMeanColour(map) ?? unknownMean;
  await pageTurn();
  const gravelMean = imageMeanColour(gravel) ?? unknownMean;
  return {
    asphalt: map,
    asphaltNor: normal,
    gravel,
    gravelNor,
    asphaltMean,
    gravelMean,
    vergeScale: scale.verge,
    vergeTint: verge.tint,
  };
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

/** Mean brightness of an sRGB picture's bytes. */
export function meanLuminance(bytes: ArrayLike<number>): number {
  return luminance(bytes.length > 0 ? meanColour(bytes, 4) : unknownMean);
}

/** Mean colour of a texture; white when its bytes can't be read. */
export function textureMeanColour(texture: Texture | null): LinearColour {
  const bytes = (texture as DataTexture | null)?.image?.data;
  return bytes && bytes.length > 0 ? meanColour(bytes, 16, texture!.colorSpace === SRGBColorSpace) : [1, 1, 1];
}

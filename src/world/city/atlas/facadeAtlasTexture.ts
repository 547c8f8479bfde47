import type { DataArrayTexture, IUniform } from "three";
import { makeLayerTexture } from "../../files/bakes/bakedTextures";
import { currentQuality } from "../../quality/preset";
import type { Tier } from "../../quality/tiers";
import { cellPx } from "./bakeCells";
import { facadePictures } from "./facadeAtlas";
import { loadFacadeDetailPhotos } from "./facadeDetail";

const anisotropies: Readonly<Record<Tier, number>> = { low: 4, medium: 4, high: 8, ultra: 16 };
/** Of the tier in force. With less, what lies on the ground is smeared a few metres away. */
export const atlasAnisotropy = (): number => anisotropies[currentQuality().tier];

/** What all facades of a city read. */
export interface FacadeAtlas {
  /** A layer for each cell: its colours, and how much of them takes the building's. */
  atlas: DataArrayTexture;
  /** How surfaces lean, and where there is glass. */
  mask: DataArrayTexture;
  /** How bright windows shine at night. */
  lit: IUniform<number>;
}

/** For whoever asks to free the two textures. Run the steps of `facadePictures` before, or this takes a while. */
export function facadeAtlasTexture(): FacadeAtlas {
  const { tier } = currentQuality();
  const anisotropy = atlasAnisotropy();
  const { colours, masks } = facadePictures.picture;
  if (tier !== "low") void loadFacadeDetailPhotos(anisotropy);
  return {
    atlas: makeLayerTexture(colours, cellPx, true, anisotropy),
    mask: makeLayerTexture(masks, cellPx / 2, false, anisotropy),
    lit: { value: 0.05 },
  };
}

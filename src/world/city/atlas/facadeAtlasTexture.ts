import type { DataArrayTexture, IUniform } from "three";
import { makeLayerTexture } from "../../files/bakes/bakedTextures";
import { currentQuality } from "../../quality/preset";
import type { Tier } from "../../quality/tiers";
import { cellPx } from "./bakeCells";
import { facadePictures } from "./facadeAtlas";
import { loadFacadeDetailPhotos } from "./facadeDetail";

const anisotropies: Readonly<Record<Tier, number>> = { low: 4, medium: 4, high: 8, ultra: 16 };
/**
 * Anisotropic filtering for the current graphics tier. With less, textures on the ground are smeared a few metres away.
 */
export const atlasAnisotropy = (): number => anisotropies[currentQuality().tier];

/** Textures and brightness that all facades of a city share. */
export interface FacadeAtlas {
  /** One layer for each cell. Its alpha says how much of a texel takes on the building's colour. */
  atlas: DataArrayTexture;
  /** One layer for each cell: how surfaces lean, how far up a pane a texel lies, and where there is glass. */
  mask: DataArrayTexture;
  /** How bright windows shine at night. */
  lit: IUniform<number>;
}

/**
 * Creates the two textures, which the caller must free. Run the steps of `facadePictures` before, or this takes a
 * while.
 */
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

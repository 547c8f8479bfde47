import type { ThemeId } from "../../records";

export type PackKey = ThemeId | "city";

/** Photos, as file names among the world's textures. */
export interface PhotoFiles {
  map: string;
  normal: string;
}

/**
 * Which photos a world lays over its colours. Only their brightness counts, so that one photo serves every theme; tints
 * are 0xRRGGBB.
 */
export interface TexturePack {
  /** Rock, forest floor, soil of fields, stubble. */
  terrain: readonly [string, string, string, string];
  /** Rock in the finest resolution; null where there is none. */
  rock2k: string | null;
  /** Photos that each cover 15 to 90 metres of land: meadows and snow, rock flanks, bald spots. */
  macro: readonly [string, string, string];
  /** Normal maps of rock and forest floor. */
  terrainNor: readonly [string, string];
  /** Normal map of ploughed soil. Left out where nobody ploughs. */
  fieldNor?: string;
  /** Surface kinds 1 to 4: plaster, tiles, slates, planks. */
  build: readonly [string, string, string, string];
  /** Surface kinds 5 to 8: bark, concrete, rock, masonry. */
  build2: readonly [string, string, string, string];
  /** Retaining walls; the tint also counts for masonry. */
  wall: PhotoFiles & { contrast: number; tint?: number };
  walk: string;
  cobble: PhotoFiles;
  grass: string;
  sand: string;
  snow: string;
  verge: PhotoFiles & { tint?: number };
  asphalt: PhotoFiles;
  ice?: PhotoFiles;
  rockTint?: number;
  /** Colour of the forest floor, in place of the theme's. */
  forestTint?: number;
  /** Strength of snow drifts seen from the air, 0 without. */
  snowMacro?: number;
  /** Larger numbers stretch the photo. */
  scale: Readonly<Record<ScaledPhoto, number>>;
}

export type ScaledPhoto =
  | "rock"
  | "forest"
  | "field"
  | "stubble"
  | "grass"
  | "sand"
  | "snow"
  | "verge"
  | "wall"
  | "walk"
  | "cobble"
  | "ice";

export type TexturePackChanges = Partial<Omit<TexturePack, "scale">> & { scale?: Partial<TexturePack["scale"]> };

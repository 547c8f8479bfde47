import type { ThemeId } from "../../records";
import type { PackKey, TexturePack } from "./texturePack";
import { themeTexturePacks } from "./themeTexturePacks";

export const baseTexturePack: TexturePack = {
  terrain: [
    "rock_face_lum_1k.jpg",
    "forrest_ground_01_lum_1k.jpg",
    "farm_soil_lum_1k.jpg",
    "withered_grass_lum_1k.jpg",
  ],
  rock2k: "rock_face_lum_2k.jpg",
  macro: ["rocky_terrain_02_lum_1k.jpg", "aerial_rocks_02_lum_1k.jpg", "aerial_grass_rock_lum_1k.jpg"],
  terrainNor: ["rock_face_nor_gl_1k.jpg", "forrest_ground_01_nor_gl_1k.jpg"],
  fieldNor: "farm_soil_nor_gl_1k.jpg",
  build: [
    "plastered_wall_02_lum_1k.jpg",
    "roof_tiles_14_lum_1k.jpg",
    "roof_slates_02_lum_1k.jpg",
    "weathered_planks_lum_1k.jpg",
  ],
  build2: [
    "bark_brown_02_lum_1k.jpg",
    "concrete_wall_008_lum_1k.jpg",
    "rock_face_lum_1k.jpg",
    "stone_wall_diff_1k.jpg",
  ],
  wall: { map: "stone_wall_diff_1k.jpg", normal: "stone_wall_nor_gl_1k.jpg", contrast: 1.4 },
  walk: "concrete_pavers_02_lum_1k.jpg",
  cobble: { map: "cobblestone_floor_08_diff_1k.jpg", normal: "cobblestone_floor_08_nor_gl_1k.jpg" },
  grass: "grass_ground_lum_1k.jpg",
  sand: "sand_01_diff_1k.jpg",
  snow: "snow_02_diff_1k.jpg",
  verge: { map: "gravel_road_diff_1k.jpg", normal: "gravel_road_nor_gl_1k.jpg" },
  asphalt: { map: "asphalt_02_diff_1k.jpg", normal: "asphalt_02_nor_gl_1k.jpg" },
  scale: {
    rock: 1,
    forest: 1,
    field: 1,
    stubble: 1,
    grass: 1,
    sand: 1,
    snow: 1,
    verge: 1,
    wall: 1,
    walk: 1,
    cobble: 1,
    ice: 1,
  },
};

export function texturePackKey(theme: ThemeId, isCity: boolean): PackKey {
  return isCity ? "city" : theme;
}

export function texturePackFor(key: PackKey): TexturePack {
  const changes = themeTexturePacks[key];
  return { ...baseTexturePack, ...changes, scale: { ...baseTexturePack.scale, ...changes.scale } };
}

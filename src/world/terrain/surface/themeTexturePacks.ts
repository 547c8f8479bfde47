import type { PackKey, TexturePackChanges } from "./texturePack";

const rockFace = "rock_face_lum_1k.jpg";
const farmSoil = "farm_soil_lum_1k.jpg";
const witheredGrass = "withered_grass_lum_1k.jpg";
const barkBrown = "bark_brown_02_lum_1k.jpg";
const concreteWall = "concrete_wall_008_lum_1k.jpg";
const stoneWall = "stone_wall_diff_1k.jpg";
const stoneWallNormal = "stone_wall_nor_gl_1k.jpg";
const rockFaceNormal = "rock_face_nor_gl_1k.jpg";

/** What each theme, and the city, changes in the common texture pack. */
export const themeTexturePacks: Readonly<Record<PackKey, TexturePackChanges>> = {
  lake: {
    terrain: [rockFace, "ta_forest_leaves_02_lum_1k.jpg", farmSoil, witheredGrass],
    build2: ["ta_bark_willow_lum_512.jpg", concreteWall, rockFace, "ta_mossy_stone_wall_diff_1k.jpg"],
    wall: { map: "ta_mossy_stone_wall_diff_1k.jpg", normal: "ta_mossy_stone_wall_nor_gl_512.jpg", contrast: 1.1 },
    grass: "ta_leafy_grass_lum_1k.jpg",
    sand: "ta_ganges_river_pebbles_diff_1k.jpg",
    verge: { map: "ta_pebble_ground_01_diff_1k.jpg", normal: "gravel_road_nor_gl_1k.jpg" },
    scale: { forest: 1, grass: 0.75, sand: 0.6, verge: 1.1, wall: 0.67 },
  },
  city: {
    build2: [
      "ta_bark_platanus_lum_512.jpg",
      "ta_rock_embedded_concrete_lum_1k.jpg",
      rockFace,
      "ta_large_sandstone_blocks_diff_1k.jpg",
    ],
    wall: {
      map: "ta_large_sandstone_blocks_diff_1k.jpg",
      normal: "ta_large_sandstone_blocks_nor_gl_512.jpg",
      contrast: 1.1,
    },
    walk: "ta_floor_pavement_lum_1k.jpg",
    cobble: { map: "ta_cobblestone_square_diff_1k.jpg", normal: "ta_cobblestone_square_nor_gl_512.jpg" },
    verge: { map: "ta_cobblestone_square_diff_1k.jpg", normal: "ta_cobblestone_square_nor_gl_512.jpg" },
    asphalt: { map: "ta_asphalt_03_diff_512.jpg", normal: "ta_asphalt_03_nor_gl_512.jpg" },
    grass: "ko_rasen_lum_1k.jpg",
    scale: { grass: 0.8, cobble: 0.7, walk: 3, wall: 1, verge: 0.65 },
  },
  winter: {
    terrain: ["ta_lichen_rock_lum_1k.jpg", "ta_dry_decay_leaves_lum_1k.jpg", farmSoil, witheredGrass],
    rock2k: null,
    macro: ["ta_snow_field_aerial_lum_1k.jpg", "aerial_rocks_02_lum_1k.jpg", "aerial_grass_rock_lum_1k.jpg"],
    snowMacro: 0.3,
    build2: [barkBrown, concreteWall, "ta_lichen_rock_lum_1k.jpg", stoneWall],
    snow: "ta_snow_floor_lum_1k.jpg",
    grass: "ta_snow_03_diff_1k.jpg",
    verge: { map: "ta_snow_03_diff_1k.jpg", normal: "ta_snow_03_nor_gl_512.jpg" },
    wall: { map: stoneWall, normal: stoneWallNormal, contrast: 1.4, tint: 0xbcc4d0 },
    ice: { map: "ta_ice002_lum_1k.jpg", normal: "ta_ice002_nor_gl_512.jpg" },
    scale: { rock: 0.7, forest: 0.75, snow: 0.8, grass: 0.8, verge: 1, ice: 1 },
  },
  vineyard: {
    terrain: [
      "ta_rock_face_04_lum_1k.jpg",
      "ta_rocks_ground_09_diff_1k.jpg",
      "ta_rocks_ground_09_diff_1k.jpg",
      "ta_dry_decay_leaves_lum_1k.jpg",
    ],
    rock2k: null,
    terrainNor: [rockFaceNormal, "ta_rocks_ground_09_nor_gl_512.jpg"],
    fieldNor: "ta_rocks_ground_09_nor_gl_512.jpg",
    build2: [barkBrown, concreteWall, "ta_rock_face_04_lum_1k.jpg", "ta_rock_wall_10_diff_1k.jpg"],
    wall: { map: "ta_rock_wall_10_diff_1k.jpg", normal: "ta_rock_wall_10_nor_gl_512.jpg", contrast: 1.1 },
    verge: { map: "ta_rocks_ground_09_diff_1k.jpg", normal: "ta_rocks_ground_09_nor_gl_512.jpg", tint: 0x9a9084 },
    scale: { rock: 0.6, forest: 1, field: 1.2, stubble: 1.4, wall: 0.6 },
  },
  hills: {
    terrain: ["ta_rock_3_hills_lum_1k.jpg", "ta_forest_leaves_03_hills_lum_1k.jpg", farmSoil, witheredGrass],
    rock2k: null,
    build2: ["ta_japanese_sycamore_hills_lum_512.jpg", concreteWall, "ta_rock_3_hills_lum_1k.jpg", stoneWall],
    forestTint: 0x5b5138,
    grass: "ta_brown_mud_leaves_01_hills_lum_1k.jpg",
    verge: {
      map: "ta_leaf_scattered_gravel_hills_diff_1k.jpg",
      normal: "ta_leaf_scattered_gravel_hills_nor_gl_512.jpg",
    },
    scale: { rock: 0.5, forest: 1, grass: 0.7, verge: 0.85 },
  },
  alpine: {
    terrain: ["tw_alpine_rock_lum_1k.jpg", "tw_alpine_soil_lum_1k.jpg", farmSoil, witheredGrass],
    terrainNor: ["tw_alpine_rock_nor_gl_512.jpg", "tw_alpine_soil_nor_gl_512.jpg"],
    rock2k: null,
    build2: [barkBrown, concreteWall, "tw_alpine_rock_lum_1k.jpg", "tw_alpine_wall_lum_1k.jpg"],
    wall: { map: "tw_alpine_wall_lum_1k.jpg", normal: "tw_alpine_wall_nor_gl_512.jpg", contrast: 1.2, tint: 0xc6c7c3 },
    rockTint: 0x9fa2a3,
    verge: { map: "tw_alpine_soil_lum_1k.jpg", normal: "tw_alpine_soil_nor_gl_512.jpg" },
    snow: "tw_alpine_snow_lum_1k.jpg",
    grass: "tw_alpine_grass_lum_1k.jpg",
    scale: { grass: 0.75, rock: 1.2, forest: 1, snow: 3, verge: 1.5, wall: 0.75 },
  },
  coast: {
    terrain: ["tw_coast_rock_lum_1k.jpg", "tw_coast_soil_lum_1k.jpg", farmSoil, witheredGrass],
    rock2k: null,
    terrainNor: ["tw_coast_rock_nor_gl_512.jpg", "tw_coast_soil_nor_gl_512.jpg"],
    build2: [barkBrown, concreteWall, "tw_coast_rock_lum_1k.jpg", "tw_coast_wall_lum_1k.jpg"],
    wall: { map: "tw_coast_wall_lum_1k.jpg", normal: "tw_coast_wall_nor_gl_512.jpg", contrast: 1.3, tint: 0xe6e0d1 },
    rockTint: 0xd9d3c3,
    grass: "tw_coast_grass_lum_1k.jpg",
    sand: "tw_coast_sand_lum_1k.jpg",
    verge: { map: "tw_coast_soil_lum_1k.jpg", normal: "tw_coast_soil_nor_gl_512.jpg" },
    scale: { rock: 2, forest: 2.5, grass: 0.6, sand: 0.9, verge: 3, wall: 0.8 },
  },
  canyon: {
    terrain: ["tw_canyon_rock_lum_1k.jpg", "tw_canyon_dirt_lum_1k.jpg", farmSoil, witheredGrass],
    rock2k: null,
    macro: ["rocky_terrain_02_lum_1k.jpg", "tw_canyon_rock_lum_1k.jpg", "aerial_grass_rock_lum_1k.jpg"],
    terrainNor: ["tw_canyon_rock_nor_gl_512.jpg", "tw_canyon_dirt_nor_gl_512.jpg"],
    build2: [barkBrown, concreteWall, "tw_canyon_rock_lum_1k.jpg", "tw_canyon_wall_lum_1k.jpg"],
    wall: { map: "tw_canyon_wall_lum_1k.jpg", normal: "tw_canyon_wall_nor_gl_512.jpg", contrast: 1.2, tint: 0xcc8a64 },
    rockTint: 0xae9e92,
    sand: "tw_canyon_verge_lum_1k.jpg",
    verge: { map: "tw_canyon_verge_lum_1k.jpg", normal: "tw_canyon_verge_nor_gl_512.jpg" },
    scale: { rock: 0.7, forest: 1.3, sand: 0.45, verge: 1.25, wall: 1 },
  },
  farmland: {
    terrain: [rockFace, "tw_farmland_dirt_lum_1k.jpg", "tw_farmland_field_lum_1k.jpg", witheredGrass],
    terrainNor: [rockFaceNormal, "tw_farmland_dirt_nor_gl_512.jpg"],
    fieldNor: "tw_farmland_field_nor_gl_512.jpg",
    build2: [barkBrown, concreteWall, rockFace, "tw_farmland_wall_lum_1k.jpg"],
    wall: {
      map: "tw_farmland_wall_lum_1k.jpg",
      normal: "tw_farmland_wall_nor_gl_512.jpg",
      contrast: 1.2,
      tint: 0xcdbea6,
    },
    rockTint: 0x9a9284,
    verge: { map: "tw_farmland_verge_lum_1k.jpg", normal: "tw_farmland_verge_nor_gl_512.jpg" },
    grass: "tw_farmland_grass_lum_1k.jpg",
    scale: { grass: 0.6, field: 0.65, forest: 1, verge: 0.6, wall: 1 },
  },
};

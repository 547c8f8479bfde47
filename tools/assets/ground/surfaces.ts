import type { Ramp } from "../kit/ramp";
import { baldSpots, drifts, meadows } from "./air";
import { flakingBark, furrowedBark } from "./bark";
import { grass } from "./grass";
import { gravel } from "./gravel";
import type { GroundBuilder } from "./ground";
import { litter } from "./litter";
import { fitted, laid } from "./masonry";
import { asphalt, concrete, plaster } from "./plain";
import { rock } from "./rock";
import { planks, slates, tiles } from "./roofs";
import { wall } from "./rubble";
import { ice, sand, snow } from "./sand";

export interface Surface {
  build: GroundBuilder;
  /** Metres of the world that one picture covers. */
  metres: number;
  /** How high the highest parts stand above the lowest, in centimetres. */
  reliefCm: number;
  /** Colours from dark to light. Colour photos are made with them; grey ones show them on contact sheets only. */
  colours: Ramp;
  /** Colours of what grows on the surface, or of its stones from another quarry. */
  growth?: Ramp;
  isFromAir?: boolean;
  /**
   * Whether the program lays the picture in pieces, in random order: light and dark stones may then lie anywhere in it.
   */
  isShuffled?: boolean;
}

const [stone, sandstone, red, chalk] = [
  [0x2b2a28, 0x8c887f, 0xe0dcd2],
  [0x3a2f22, 0xa08a68, 0xeadbbd],
  [0x2f1710, 0xb0603c, 0xeab48c],
  [0x4a463c, 0xb8b1a0, 0xf4efe2],
];
const [green, straw, earth, leaves] = [
  [0x1d2c10, 0x67893c, 0xc4d48a],
  [0x4a3d22, 0xb7a468, 0xf0e4b4],
  [0x20160d, 0x6d5238, 0xbfa282],
  [0x1e1209, 0x7c5430, 0xd9a665],
];
const [pale, white, tar, moss] = [
  [0x5a4d38, 0xcdb98e, 0xf6ead0],
  [0x8d9aa8, 0xdfe6ec, 0xffffff],
  [0x17181a, 0x68696a, 0xc8c7c2],
  [0x23251c, 0x5d6047, 0x94957a],
];
const [basalt, brown] = [
  [0x27292c, 0x83878c, 0xe0e2e5],
  [0x2e2a26, 0x908573, 0xe3dcd0],
];

export const surfaces: Record<string, Surface> = {
  rock_face: { build: rock(), metres: 6, reliefCm: 60, colours: stone },
  ta_lichen_rock: { build: rock({ lichen: 1 }), metres: 4.2, reliefCm: 35, colours: stone },
  ta_rock_3_hills: { build: rock({ faces: 2, cracks: 0.3 }), metres: 3, reliefCm: 30, colours: stone },
  ta_rock_face_04: { build: rock({ layers: 9, faces: 3 }), metres: 3.6, reliefCm: 35, colours: sandstone },
  tw_alpine_rock: { build: rock({ faces: 4, cracks: 0.4, roughness: 0.7 }), metres: 7.2, reliefCm: 70, colours: stone },
  tw_coast_rock: { build: rock({ faces: 4, layers: 7, cracks: 0.2 }), metres: 12, reliefCm: 110, colours: chalk },
  tw_canyon_rock: { build: rock({ faces: 2, layers: 12 }), metres: 4.2, reliefCm: 35, colours: red },

  rocky_terrain_02: { build: meadows, metres: 90, reliefCm: 200, colours: green, isFromAir: true },
  ta_snow_field_aerial: { build: drifts, metres: 70, reliefCm: 100, colours: white, isFromAir: true },
  aerial_rocks_02: {
    build: rock({ faces: 5, cracks: 0.7, roughness: 0.8 }),
    metres: 55,
    reliefCm: 500,
    colours: stone,
    isFromAir: true,
  },
  aerial_grass_rock: { build: baldSpots, metres: 15, reliefCm: 20, colours: green, isFromAir: true },

  forrest_ground_01: {
    build: litter({ leavesPerM2: 130, leaves: [3, 6], needlesPerM2: 6000, twigsPerM2: 40 }),
    metres: 3,
    reliefCm: 6,
    colours: earth,
  },
  ta_forest_leaves_02: {
    build: litter({ leavesPerM2: 1100, leaves: [5, 9] }),
    metres: 3,
    reliefCm: 7,
    colours: leaves,
  },
  ta_forest_leaves_03_hills: {
    build: litter({ leavesPerM2: 800, leaves: [6, 12] }),
    metres: 3,
    reliefCm: 8,
    colours: leaves,
  },
  ta_dry_decay_leaves: {
    build: litter({ leavesPerM2: 900, leaves: [4, 7], twigsPerM2: 60 }),
    metres: 2.25,
    reliefCm: 5,
    colours: leaves,
  },
  ta_brown_mud_leaves_01_hills: {
    build: litter({ leavesPerM2: 260, leaves: [4, 8], needlesPerM2: 3000, twigsPerM2: 12 }),
    metres: 1.9,
    reliefCm: 5,
    colours: earth,
  },

  grass_ground: {
    build: grass({ bladesPerM2: 4600, length: [5, 14], width: [0.5, 1.2] }),
    metres: 2.7,
    reliefCm: 5,
    colours: green,
  },
  ta_leafy_grass: {
    build: grass({ bladesPerM2: 6500, length: [4, 11], width: [0.4, 0.9], herbsPerM2: 1600 }),
    metres: 2,
    reliefCm: 5,
    colours: green,
  },
  ko_rasen: {
    build: grass({ bladesPerM2: 11_000, length: [2.5, 5.5], width: [0.35, 0.7] }),
    metres: 2.15,
    reliefCm: 3,
    colours: green,
  },
  tw_alpine_grass: {
    build: grass({ bladesPerM2: 9000, length: [3, 8], width: [0.35, 0.7], herbsPerM2: 900 }),
    metres: 2,
    reliefCm: 4,
    colours: green,
  },
  tw_coast_grass: {
    build: grass({ bladesPerM2: 8000, length: [8, 20], width: [0.3, 0.6], curl: 0.07 }),
    metres: 1.6,
    reliefCm: 6,
    colours: straw,
  },
  tw_farmland_grass: {
    build: grass({ bladesPerM2: 8500, length: [5, 13], width: [0.4, 0.8], herbsPerM2: 400 }),
    metres: 1.6,
    reliefCm: 5,
    colours: green,
  },
  withered_grass: {
    build: grass({ bladesPerM2: 3800, length: [9, 24], width: [0.35, 0.7], curl: 0.03 }),
    metres: 1.8,
    reliefCm: 5,
    colours: straw,
  },

  farm_soil: {
    build: gravel({ stonesCm: 11, round: 0.6, coarse: 0.45, earthy: 0.94 }),
    metres: 2.5,
    reliefCm: 9,
    colours: earth,
  },
  tw_farmland_field: {
    build: gravel({ stonesCm: 7, round: 0.6, coarse: 0.45, earthy: 0.96 }),
    metres: 1.6,
    reliefCm: 6,
    colours: earth,
  },
  tw_alpine_soil: {
    build: gravel({ stonesCm: 5, round: 0.6, coarse: 0.45, earthy: 0.55 }),
    metres: 3,
    reliefCm: 4,
    colours: earth,
  },
  tw_coast_soil: {
    build: gravel({ stonesCm: 9, round: 0.6, coarse: 0.45, earthy: 0.8 }),
    metres: 7.5,
    reliefCm: 6,
    colours: sandstone,
  },
  tw_canyon_dirt: {
    build: gravel({ stonesCm: 6, round: 0.6, coarse: 0.45, earthy: 0.75 }),
    metres: 3.9,
    reliefCm: 5,
    colours: red,
  },
  tw_farmland_dirt: {
    build: gravel({ stonesCm: 6, round: 0.6, coarse: 0.45, earthy: 0.88 }),
    metres: 3,
    reliefCm: 5,
    colours: earth,
  },

  sand_01: { build: sand({ bitsPerM2: 8 }), metres: 4.5, reliefCm: 5, colours: pale },
  tw_coast_sand: { build: sand({ ripplesCm: 14 }), metres: 4, reliefCm: 4, colours: pale },
  tw_canyon_sand: { build: sand({ ripplesCm: 9, bitsPerM2: 20 }), metres: 2, reliefCm: 2.5, colours: red },
  snow_02: { build: snow(), metres: 5, reliefCm: 12, colours: white },
  ta_snow_03: { build: snow({ crust: 0.3, humpsPerM: 6 }), metres: 2.2, reliefCm: 6, colours: white },
  ta_snow_floor: { build: snow({ crust: 0.5, humpsPerM: 2 }), metres: 4, reliefCm: 10, colours: white },
  tw_alpine_snow: { build: snow({ crust: 0.9 }), metres: 15, reliefCm: 40, colours: white },
  ta_ice002: { build: ice, metres: 8, reliefCm: 2, colours: [0x10242e, 0x6d97a8, 0xf2fafd] },

  gravel_road: { build: gravel({ stonesCm: 4, round: 0.25, coarse: 0.35 }), metres: 2.1, reliefCm: 3, colours: stone },
  ta_ganges_river_pebbles: {
    build: gravel({ stonesCm: 9, round: 1, coarse: 0.7 }),
    metres: 2.7,
    reliefCm: 6,
    colours: chalk,
  },
  ta_pebble_ground_01: {
    build: gravel({ stonesCm: 5, round: 0.9, coarse: 0.55 }),
    metres: 2.3,
    reliefCm: 4,
    colours: stone,
  },
  ta_rocks_ground_09: {
    build: gravel({ stonesCm: 10, round: 0.1, coarse: 0.55 }),
    metres: 2.1,
    reliefCm: 7,
    colours: stone,
  },
  ta_leaf_scattered_gravel_hills: {
    build: gravel({ stonesCm: 4, round: 0.4, leavesPerM2: 70 }),
    metres: 1.8,
    reliefCm: 4,
    colours: stone,
    growth: leaves,
  },
  tw_canyon_verge: { build: gravel({ stonesCm: 6, round: 0.2, coarse: 0.25 }), metres: 2.6, reliefCm: 4, colours: red },
  tw_farmland_verge: {
    build: gravel({ stonesCm: 3, round: 0.5, coarse: 0.3 }),
    metres: 1.25,
    reliefCm: 2.5,
    colours: sandstone,
  },

  stone_wall: {
    build: wall({ stoneCm: [14, 40], jointCm: 1.5, joint: 0.42 }),
    metres: 2,
    reliefCm: 6,
    colours: stone,
    isShuffled: true,
  },
  ta_mossy_stone_wall: {
    build: wall({ stoneCm: [11, 28], jointCm: 1.4, joint: 0.33, moss: 0.42 }),
    metres: 1.35,
    reliefCm: 5.5,
    colours: stone,
    growth: moss,
    isShuffled: true,
  },
  ta_large_sandstone_blocks: {
    build: wall({
      stoneCm: [25, 50],
      jointCm: 0.9,
      roundCm: 1.2,
      unevenCm: 0.4,
      rough: 0.5,
      varied: 0.15,
      joint: 0.4,
      lichen: 0.15,
    }),
    metres: 2,
    reliefCm: 3.5,
    colours: sandstone,
    isShuffled: true,
  },
  ta_rock_wall_10: {
    build: wall({ stoneCm: [9, 26], jointCm: 0.9, joint: 0.34, rough: 0.8 }),
    metres: 1.2,
    reliefCm: 5,
    colours: stone,
    isShuffled: true,
  },
  tw_alpine_wall: {
    build: wall({ stoneCm: [12, 34], jointCm: 1.2, joint: 0.37, rough: 0.85, lichen: 0.6 }),
    metres: 1.5,
    reliefCm: 5.5,
    colours: stone,
    isShuffled: true,
  },
  tw_coast_wall: {
    build: wall({ stoneCm: [13, 30], jointCm: 1.6, joint: 0.5, rough: 0.6, varied: 0.17 }),
    metres: 1.6,
    reliefCm: 4.5,
    colours: chalk,
    isShuffled: true,
  },
  tw_canyon_wall: {
    build: wall({ stoneCm: [10, 27], jointCm: 1, joint: 0.42, rough: 0.45, varied: 0.1, lichen: 0.3 }),
    metres: 2,
    reliefCm: 5,
    colours: red,
    isShuffled: true,
  },
  tw_farmland_wall: {
    build: wall({ stoneCm: [12, 32], jointCm: 1.5, joint: 0.42, rough: 0.5, varied: 0.15 }),
    metres: 2,
    reliefCm: 5,
    colours: sandstone,
    isShuffled: true,
  },

  cobblestone_floor_08: {
    build: fitted({ stoneCm: [14, 14], jointCm: 1.6, roundCm: 5, joint: 0.16, rough: 0.3 }),
    metres: 2,
    reliefCm: 4,
    colours: stone,
  },
  ta_cobblestone_square: {
    build: laid({
      stoneCm: [10, 10],
      jointCm: 1.4,
      roundCm: 2.6,
      uneven: 0.18,
      joint: 0.16,
      rough: 0.35,
      varied: 0.14,
      mixed: 0.3,
    }),
    metres: 1.4,
    reliefCm: 3,
    colours: basalt,
    growth: brown,
  },
  concrete_pavers_02: {
    build: laid({
      stoneCm: [20, 10],
      jointCm: 0.6,
      roundCm: 0.8,
      uneven: 0,
      rough: 0.25,
      varied: 0.16,
      shift: 0.5,
      wobbleCm: 0.1,
    }),
    metres: 2,
    reliefCm: 1,
    colours: stone,
  },
  ta_floor_pavement: {
    build: laid({
      stoneCm: [50, 50],
      jointCm: 2.6,
      roundCm: 1.5,
      uneven: 0,
      rough: 0.15,
      varied: 0.15,
      joint: 0.05,
      shift: 0.5,
      wobbleCm: 0.2,
    }),
    metres: 6,
    reliefCm: 1,
    colours: stone,
  },

  asphalt_02: { build: asphalt(12), metres: 3, reliefCm: 0.8, colours: tar },
  ta_asphalt_03: { build: asphalt(14, 0.9), metres: 3, reliefCm: 0.8, colours: tar },
  concrete_wall_008: { build: concrete(), metres: 2.7, reliefCm: 1.5, colours: stone },
  ta_rock_embedded_concrete: { build: concrete({ stones: 0.75 }), metres: 2.7, reliefCm: 2, colours: stone },
  plastered_wall_02: { build: plaster(4), metres: 2.2, reliefCm: 1.2, colours: chalk },
  ko_putz: { build: plaster(7), metres: 2.2, reliefCm: 1.2, colours: chalk },

  roof_tiles_14: { build: tiles, metres: 1.5, reliefCm: 7, colours: red },
  roof_slates_02: { build: slates(25, 20), metres: 3, reliefCm: 2.5, colours: tar },
  weathered_planks: { build: planks, metres: 1.8, reliefCm: 1.5, colours: sandstone },
  ko_ziegel: {
    build: laid({
      stoneCm: [25, 7.5],
      jointCm: 1.2,
      roundCm: 0.8,
      uneven: 0,
      rough: 0.5,
      joint: 0.66,
      shift: 0.5,
      wobbleCm: 0.4,
    }),
    metres: 1.5,
    reliefCm: 1.2,
    colours: red,
  },
  ko_schiefer: { build: slates(19, 16), metres: 1.3, reliefCm: 2, colours: tar },

  bark_brown_02: { build: furrowedBark({ furrows: 13 }), metres: 1, reliefCm: 3, colours: earth },
  ta_bark_willow: {
    build: furrowedBark({ furrows: 9, stretched: 4, deep: 1.3 }),
    metres: 1,
    reliefCm: 5,
    colours: earth,
  },
  ta_bark_platanus: { build: flakingBark, metres: 1, reliefCm: 0.8, colours: pale },
  ta_japanese_sycamore_hills: {
    build: furrowedBark({ furrows: 15, stretched: 7, deep: 0.5 }),
    metres: 1,
    reliefCm: 1.5,
    colours: earth,
  },
};

import type { LayeredForm } from "./layered";
import type { RockForm } from "./stones";

const grey = [0x4c4b49, 0x7a7873, 0xa09d95, 0xc3c0b6];
const warm = [0x57503f, 0x857a64, 0xaea188, 0xd0c5ac];
const dark = [0x2b2c2e, 0x4c4d4f, 0x6f6f6e, 0x93928e];
/** Dark stone that sun and salt have bleached: as dark as wet basalt, it would look like a hole in a dry meadow. */
const bleached = [0x434340, 0x6d6d69, 0x92928c, 0xb5b4ac];
const lime = [0x8a8473, 0xb5ae9b, 0xd6d0bf, 0xeeeadd];
const red = [0x643628, 0x965942, 0xbb8162, 0xd8ac8a];
const sand = [0x8a6a45, 0xb89464, 0xd8b988, 0xecd6ae];

const round: RockForm = { sizeM: [1.7, 1.24, 1.4], breaks: 9, depth: 0.28, rough: 0.22, colours: grey };
const angular: RockForm = { sizeM: [1.8, 1.3, 1.5], breaks: 22, depth: 0.45, rough: 0.14, colours: grey };
/** Few broken faces, but deep ones: in a meadow, anything rounder would look like a molehill. */
const split: RockForm = { sizeM: [1.8, 1.3, 1.5], breaks: 12, depth: 0.6, rough: 0.2, colours: grey };
const group: RockForm = { ...angular, sizeM: [3.2, 1.45, 2.5], stones: 5 };
const strewn: RockForm = {
  sizeM: [2.4, 0.26, 2],
  breaks: 5,
  depth: 0.3,
  rough: 0.2,
  colours: grey,
  stones: 40,
  isStrewn: true,
};
/** A piece that has fallen from a layered wall, with rubble around it. */
const fallen: RockForm = {
  sizeM: [5, 4.5, 4],
  breaks: 13,
  depth: 0.42,
  rough: 0.3,
  colours: red,
  stones: 7,
  layers: 9,
};
const needle: RockForm = { sizeM: [3.6, 7.29, 3.2], breaks: 26, depth: 0.5, rough: 0.35, taper: 0.12, colours: grey };
/** Broken by frost along its layers: smooth crags would look like teeth. */
const crag: RockForm = { ...needle, breaks: 16, rough: 0.6, taper: 0.62, layers: 9 };

const cliff: LayeredForm = {
  sizeM: [11, 6.55, 4.6],
  layers: 9,
  profile: [1, 0.96, 0.9, 0.82, 0.7],
  ledges: 0.07,
  clefts: 0.3,
  colours: grey,
  triangles: 2460,
  towers: [
    [0, 0, 1, 0.62],
    [-0.3, 0.04, 0.8, 0.5],
    [0.3, 0.08, 0.66, 0.52],
  ],
};
const layers: LayeredForm = {
  sizeM: [5, 4.5, 4],
  layers: 9,
  profile: [1, 0.97, 0.88, 0.8, 0.62],
  ledges: 0.14,
  clefts: 0.2,
  colours: red,
};
const pillar: LayeredForm = {
  ...layers,
  sizeM: [2.2, 6.11, 2.2],
  layers: 10,
  profile: [1, 0.72, 0.55, 0.48, 0.62, 0.85, 0.6],
  ledges: 0.16,
  clefts: 0.08,
};

export const rockForms: Record<"near" | "plain", Record<string, RockForm>> = {
  near: {
    rk_boulder_a: { ...split, sizeM: [1.7, 1.24, 1.4] },
    rk_boulder_b: { ...angular, sizeM: [1.7, 1.32, 1.6], colours: warm },
    rk_boulder_mossy: { ...round, sizeM: [1.9, 1.33, 1.6], moss: 0.75 },
    rk_erratic: { ...round, sizeM: [4, 2.71, 3.2], breaks: 14, depth: 0.34, rough: 0.2 },
    rk_slab: { ...angular, sizeM: [2.3, 0.51, 1.6] },
    rk_stones_small: { ...strewn, sizeM: [1.6, 0.26, 1.3], stones: 14, colours: warm },
    rk_group_a: group,
    rk_group_moss: { ...group, sizeM: [2.4, 0.96, 2], breaks: 10, depth: 0.3, moss: 0.75 },
    rk_spire: needle,
    rk_red_strata: fallen,
    nb_fels_rot_a: { ...fallen, sizeM: [9, 8, 7], layers: 13 },
    nb_fels_rot_c: { ...fallen, sizeM: [6, 7.5, 5], layers: 12, stones: 5 },
    nb_fels_rot_b: { ...fallen, sizeM: [4.6, 3.5, 3.6], layers: 7 },
    rk_red_boulder: { ...round, sizeM: [1.5, 1.05, 1.3], colours: red },
    rk_snow_boulder: { ...round, sizeM: [1.8, 1.27, 1.5], snow: 1.2 },
    rk_snow_group: { ...group, sizeM: [2.5, 0.95, 2.1], snow: 1.2 },
    rk_coast_dark: { ...split, sizeM: [1.9, 1.27, 1.5], colours: bleached },
    rk_limestone: { ...split, sizeM: [1.8, 1.22, 1.5], colours: lime },
    rk_scree: { ...strewn, sizeM: [3, 0.21, 2.6], stones: 55, breaks: 8, depth: 0.45 },
    rk_pebbles: { ...strewn, sizeM: [1.3, 0.09, 1.1], stones: 55, breaks: 1, depth: 0.1, rough: 0.1, colours: warm },
    nb_fels_rund: { ...round, sizeM: [1.6, 1.1, 1.4], colours: warm },
    nb_fels_kantig: split,
    nb_fels_moos_a: { ...angular, sizeM: [2.6, 1.9, 2.1], moss: 0.65 },
    nb_fels_moos_b: { ...angular, sizeM: [2.5, 2.3, 2.2], breaks: 16, moss: 0.7 },
    nb_felsgruppe: { ...group, sizeM: [3.8, 2.1, 3] },
    nb_fels_q: { ...angular, sizeM: [2, 1.6, 1.7], colours: warm },
    nb_fels_rot_gruppe: { ...group, sizeM: [2.8, 1.2, 2.2], colours: red },
    nb_wuestenbrocken: { ...angular, sizeM: [1.7, 1.2, 1.4], colours: sand },
    na_moosfels_a: { ...round, sizeM: [2.1, 1.47, 1.7], moss: 0.9 },
    na_moosfels_b: { ...angular, sizeM: [1.7, 1.26, 1.6], moss: 0.8 },
    na_moosfels_c: { ...round, sizeM: [2.2, 1.21, 1.5], moss: 0.7 },
    na_moosfels_d: { ...angular, sizeM: [1.5, 0.75, 1.1], moss: 0.85 },
    na_moosfels_e: { ...round, sizeM: [1.3, 0.77, 1.1], moss: 0.8 },
    na_findling: { ...round, sizeM: [2, 1.41, 1.7], breaks: 5, colours: warm },
    na_findling_schnee: { ...round, sizeM: [2, 1.41, 1.7], breaks: 5, snow: 1.2 },
  },
  plain: {
    rock_a: { ...angular, breaks: 15 },
    rock_d: { ...round, sizeM: [1.5, 1, 1.2] },
    rocks_b: { ...group, sizeM: [2.5, 1.1, 2], stones: 4 },
    rock_large_a: { ...angular, sizeM: [3.4, 2.6, 2.9] },
    rock_large_b: { ...angular, sizeM: [3.6, 2.2, 2.6], breaks: 14 },
    rock_coast_a: { ...round, sizeM: [1.9, 1.2, 1.5], colours: dark },
    rock_coast_b: { ...angular, sizeM: [2, 1.4, 1.7], colours: dark },
    rocks_coast_small: { ...strewn, sizeM: [2, 0.5, 1.6], stones: 9, colours: dark },
    rock_red_a: { ...fallen, sizeM: [4.6, 4, 3.8], layers: 8 },
    rock_red_b: { ...fallen, sizeM: [5, 3.5, 3.6], layers: 7, stones: 5 },
    rock_red_c: { ...fallen, sizeM: [3, 2.5, 2.6], layers: 6 },
    rock_sand_a: { ...round, sizeM: [1.6, 1, 1.3], colours: sand },
    rock_sand_b: { ...angular, sizeM: [1.2, 0.8, 1], colours: sand },
    rock_snow: { ...angular, sizeM: [2.1, 1.5, 1.8], snow: 1.2 },
    nb_felsnadel: { ...crag, sizeM: [4, 9, 3.6], taper: 0.45 },
    nb_felsspitzen: { ...crag, sizeM: [10, 9, 6], stones: 8 },
    nb_geroell: { ...strewn, sizeM: [2.6, 0.35, 2.2], stones: 30, breaks: 9, depth: 0.45 },
    nb_wuestenstein: { ...round, sizeM: [0.8, 0.5, 0.7], colours: sand },
  },
};

export const layeredForms: Record<"near" | "plain", Record<string, LayeredForm>> = {
  near: {
    rk_cliff_a: cliff,
    rk_cliff_snow: { ...cliff, sizeM: [10.5, 6.54, 4.8], snow: 1.2 },
    rk_cliff_lime: { ...cliff, sizeM: [9.5, 5.59, 4.2], layers: 7, colours: lime },
    rk_cliff_red: { ...cliff, sizeM: [12, 7.66, 5.4], layers: 11, ledges: 0.1, colours: red },
    rk_red_hoodoo: pillar,
    nb_fels_rot_saeule: { ...pillar, sizeM: [1.9, 4, 1.8], profile: [1, 0.75, 0.66, 0.7, 0.78, 0.6] },
  },
  plain: {
    rock_red_tall: { ...pillar, sizeM: [5, 12, 4.6], layers: 14, profile: [1, 0.82, 0.72, 0.7, 0.66, 0.6] },
    rock_formation: { ...layers, sizeM: [20, 18, 15], layers: 12, profile: [1, 0.9, 0.7, 0.64, 0.6, 0.56] },
    nb_fels_ueberhang: {
      ...layers,
      sizeM: [5.2, 4.5, 4],
      layers: 10,
      profile: [0.8, 0.66, 0.64, 0.74, 0.97, 1, 0.95, 0.84],
      ledges: 0.1,
      clefts: 0.3,
      towers: [
        [0.1, 0, 1, 0.8],
        [-0.24, 0.08, 0.62, 0.5],
        [0.3, -0.06, 0.36, 0.4],
      ],
    },
    nb_felsformation: {
      ...layers,
      sizeM: [15, 12, 9],
      layers: 14,
      ledges: 0.07,
      clefts: 0.34,
      colours: sand,
      towers: [
        [-0.16, 0, 1, 0.5],
        [0.2, 0.1, 0.74, 0.42],
        [0.02, -0.15, 0.5, 0.6],
      ],
    },
    nb_klippe_rot: { ...cliff, sizeM: [22, 14, 9], layers: 13, ledges: 0.09, colours: red },
  },
};

export const basaltForms = { rk_cliff_basalt: { sizeM: [8, 5.27, 4.4] as const, colours: dark } };

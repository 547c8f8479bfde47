import type { TuftForm } from "./tufts";

const meadow = [0x2f4d1b, 0x57822f, 0x8cb04a, 0xc0d27a];
const straw = [0x5c4b2b, 0x87713f, 0xa8925b, 0xc2ae7c];
const alpine = [0x3d4f22, 0x66803a, 0x98ac58, 0xc4cc84];
const dune = [0x4f5c34, 0x7f8c56, 0xaeb67c, 0xd8d8a8];
const frost = [0x6f6552, 0xa99c7e, 0xcfc4a6, 0xeef2f5];
const reed = [0x3c5222, 0x6a8438, 0x9bb056, 0xc8cd84];

const grass: TuftForm = { blades: 80, heightM: 0.52, halfM: 0.012, footM: 0.16, lean: 0.6, bend: 0.7, leaves: meadow };
const duneGrass: TuftForm = {
  ...grass,
  blades: 78,
  heightM: 0.8,
  halfM: 0.01,
  footM: 0.14,
  lean: 0.7,
  bend: 0.9,
  leaves: dune,
};
const flowers: TuftForm = { blades: 28, heightM: 0.26, halfM: 0.012, footM: 0.2, lean: 0.5, bend: 0.6, leaves: meadow };
const reeds: TuftForm = { blades: 42, heightM: 1.55, halfM: 0.02, footM: 0.26, lean: 0.22, bend: 0.45, leaves: reed };

/** Colours of flowers, from the heart to the tips of the petals. */
const petals = {
  white: [0xe8b822, 0xe9e6de, 0xffffff],
  yellow: [0xc98a12, 0xf2c42a, 0xffe158],
  blue: [0x26306e, 0x4560c4, 0x7d93ea],
  pink: [0xd8a020, 0xcf4f8a, 0xf09ac0],
  purple: [0x5a3488, 0x8c62bc, 0xb493d8, 0xdccdf0],
};

export const tuftForms: Record<string, TuftForm> = {
  pl_grass_clump: grass,
  pl_grass_dry: { ...grass, heightM: 0.56, leaves: straw, bend: 0.4 },
  pl_grass_tall: {
    ...grass,
    blades: 50,
    heightM: 1,
    footM: 0.2,
    lean: 0.35,
    heads: { count: 10, heightM: 1.15, colours: straw, shape: "ear", sizeM: 0.2 },
  },
  pl_grass_alpine: { ...grass, heightM: 0.3, halfM: 0.009, footM: 0.14, lean: 0.8, leaves: alpine },
  pl_grass_winter: { ...grass, blades: 70, leaves: frost, bend: 1 },
  pl_grass_dune: { ...duneGrass, heightM: 0.72 },
  dune_grass: { ...duneGrass, heightM: 0.9, footM: 0.2 },
  nb_duenengras_a: { ...duneGrass, blades: 150, heightM: 0.9, footM: 0.24, lean: 0.9, isSolid: true },
  nb_duenengras_b: { ...duneGrass, blades: 130, heightM: 0.7, footM: 0.32, isSolid: true },
  grass_tall: {
    ...grass,
    blades: 54,
    heightM: 0.85,
    lean: 0.4,
    heads: { count: 8, heightM: 0.9, colours: straw, shape: "ear", sizeM: 0.15 },
  },
  grass_wispy: { ...grass, blades: 82, heightM: 0.7, halfM: 0.006, bend: 1.3, leaves: alpine },
  pl_reed: {
    ...reeds,
    heads: { count: 8, heightM: 1.79, colours: [0x2e1d12, 0x4a3020, 0x62432c], shape: "mace", sizeM: 0.26 },
  },
  pl_reed_plume: {
    ...reeds,
    heightM: 1.7,
    heads: { count: 10, heightM: 2.14, colours: [0x5c4a36, 0x7d6850, 0x9c886c], shape: "mace", sizeM: 0.38 },
  },
  pl_flowers_meadow: {
    ...flowers,
    heads: { count: 15, heightM: 0.39, colours: petals.white, shape: "daisy", sizeM: 0.077 },
  },
  pl_flowers_yellow: {
    ...flowers,
    heightM: 0.2,
    heads: { count: 15, heightM: 0.31, colours: petals.yellow, shape: "daisy", sizeM: 0.07 },
  },
  pl_flowers_blue: {
    ...flowers,
    heightM: 0.36,
    heads: { count: 15, heightM: 0.51, colours: petals.blue, shape: "daisy", sizeM: 0.077 },
  },
  pl_flowers_alpine: {
    ...flowers,
    heightM: 0.12,
    footM: 0.15,
    leaves: alpine,
    heads: { count: 15, heightM: 0.2, colours: petals.pink, shape: "daisy", sizeM: 0.056 },
  },
  flowers_a: {
    ...flowers,
    heightM: 0.3,
    heads: { count: 15, heightM: 0.45, colours: petals.pink, shape: "daisy", sizeM: 0.07 },
  },
  pl_poppy: {
    ...flowers,
    heightM: 0.34,
    heads: {
      count: 14,
      heightM: 0.59,
      colours: [0x14090c, 0xb01c14, 0xd8301c, 0xf0684a],
      shape: "poppy",
      sizeM: 0.085,
    },
  },
  pl_lavender: {
    ...flowers,
    blades: 22,
    heightM: 0.42,
    halfM: 0.015,
    lean: 0.8,
    leaves: [0x47553c, 0x75856a, 0xa3b094],
    heads: { count: 12, heightM: 0.77, colours: petals.purple, shape: "spike", sizeM: 0.24 },
  },
  pl_thistle: {
    ...flowers,
    blades: 36,
    heightM: 0.6,
    halfM: 0.028,
    footM: 0.12,
    lean: 0.9,
    leaves: [0x3b5040, 0x688068, 0x9db09a],
    heads: { count: 7, heightM: 1.01, colours: [0x4f6444, 0x8a4a9c, 0xb878c4, 0xdcb0e0], shape: "brush", sizeM: 0.1 },
  },
  nb_wuestenblume: {
    ...flowers,
    blades: 30,
    heightM: 0.28,
    leaves: [0x55603a, 0x86905a, 0xb5ba88],
    heads: { count: 14, heightM: 0.5, colours: [0x8a3a10, 0xe8782a, 0xffb04a], shape: "daisy", sizeM: 0.084 },
  },
};

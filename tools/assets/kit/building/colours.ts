import { villageColours } from "../../../../src/world/routes/themes/defaults";
import { around, type Ramp, rampColour } from "../ramp";

const [chalk, cream] = villageColours.walls;
const [red, darkRed, slate, orange] = villageColours.roofs;

/** What a colour becomes when this share of another one lies over it. */
const covered = (colour: number, by: number, share: number) =>
  rampColour([colour, by], share).reduce((sum, channel) => sum * 256 + channel, 0);

/** Tiles carry lichen and dust: in the sun of a ride their bare red would glow. */
const tiles = (colour: number): Ramp => [
  covered(colour, 0x2e2620, 0.62),
  covered(colour, 0x7d7062, 0.36),
  covered(colour, 0xaa9a88, 0.52),
];

/** Colours that these models share with the houses that the program itself builds in villages. */
export const walls = { chalk: around(chalk, 0.52, 1.04), cream: around(cream, 0.52, 1.05) };
export const roofs = {
  red: tiles(red),
  darkRed: tiles(darkRed),
  orange: tiles(orange),
  slate: around(slate, 0.5, 1.3),
};

/** Wood is rarely new: what stands outside turns grey within two years. */
export const timber = {
  dark: [0x231812, 0x49331f, 0x6e5238],
  brown: [0x33221a, 0x6b4a32, 0x916c4b],
  grey: [0x3d3832, 0x756c60, 0xa39a8c],
  /** High up and in deserts, the sun takes all brown out of wood. */
  silver: [0x413f3b, 0x8b8880, 0xbfbcb3],
  bleached: [0x4f3e30, 0xa08a72, 0xcdbda6],
} as const;
export const stone = { grey: [0x45423c, 0x8d877c, 0xb4aea2], sand: [0x5b5040, 0xa6957a, 0xcbbd9f] } as const;
export const paint = {
  green: [0x1d3527, 0x3d6b4f, 0x5d8a6c],
  red: [0x451510, 0x8a3527, 0xb0594a],
  blue: [0x1d2f40, 0x44627c, 0x6d8aa3],
  brown: [0x33221a, 0x6b4a32, 0x8e6a4c],
} as const;

export const metal = {
  iron: [0x14171a, 0x2c3236, 0x555e63],
  zinc: [0x5a6165, 0x8f979b, 0xbcc3c6],
  rust: [0x3a1f14, 0x7c452b, 0xa66a42],
  green: [0x152019, 0x2b4034, 0x4e6656],
} as const;

export const snow: Ramp = [0xb4c4d8, 0xf0f4f8, 0xffffff];

/** Colours that are the same on every house. */
export const common = {
  fenster_rahmen: [0x77746c, 0xe4e0d5, 0xf6f3ec],
  fenster_glas: [0x10171c, 0x2c3a44, 0x5f7a8c, 0xb9cfdd],
  blumen: [0x2c4a22, 0x4c7a33, 0xc0303c, 0xe0607a, 0xf0e6e0],
} as const;

import { around, type Ramp } from "../kit/ramp";
import type { Bearing } from "./bearing";

/** How somebody is built and dressed. Each colour runs from folds to light. */
export interface PersonLook {
  isFemale: boolean;
  heightM: number;
  girth: number;
  /** How far a belly stands out below the ribs, 0 to 1. */
  belly?: number;
  age: number;
  /** Children have round cheeks, small chins, narrow shoulders and short legs. */
  isChild?: boolean;
  /** Shows the upper teeth. */
  smiles?: boolean;
  /** How open the hands are, from 0 for curled fingers to 1 for spread ones; relaxed if not given. */
  openHands?: number;
  /** Arms that are never down: the right one, which waves, or both, which cheer. */
  raises?: "right" | "both";
  /** How somebody stands about; if not given, with the weight on the right leg and arms that hang. */
  bearing?: Bearing;
  skin: Ramp;
  hair: "short" | "curls" | "bald" | "long" | "bob" | "bun" | "ponytail" | "hat";
  hairColours: Ramp;
  /** A cap with a peak, over short hair. */
  cap?: Ramp;
  shirt: Ramp;
  jacket?: Ramp;
  /** Height from which a jacket stands open. */
  opensAtM?: number;
  /** How far a jacket falls below the hips' height. */
  jacketHemM?: number;
  trousers: Ramp;
  legs: "loose" | "tight" | "skirt";
  shoes: Ramp;
  /**
   * Colour of legs below a skirt, for people whom the program puts in tights when it is cold. Without it, legs are
   * bare.
   */
  tights?: Ramp;
}

const skins = {
  light: [0x94594a, 0xd09f86, 0xdfb59d],
  tanned: [0x8a5040, 0xc6957a, 0xd6aa8f],
  warm: [0x8e5343, 0xcda08a, 0xddb39c],
  dark: [0x3a201a, 0x6a4737, 0x7e5843],
} satisfies Record<string, Ramp>;
const brown: Ramp = [0x1c130e, 0x46311f, 0x6e5240];
const black: Ramp = [0x0d0b0b, 0x24201f, 0x3e3836];
const grey: Ramp = [0x6b6762, 0xa8a39c, 0xd4d0c9];
const white: Ramp = [0x9a9c9e, 0xd9dadb, 0xf6f6f4];
/** Leather shoes; the darkest colour is that of the soles. */
const leather: Ramp = [0x0e0b0a, 0x3d2d24, 0x6a5242];
const trainers: Ramp = [0x232427, 0xa9abac, 0xdedfdc];
/** Makes a ramp with the same hue in folds and in the light: the program puts other colours in its place. */
const cloth = (colour: number): Ramp => around(colour, 0.45, 1.2);

/** Looks of all people whom the program lets pass by, by the name of the file. */
export const people: Record<string, PersonLook> = {
  hu_woman_jacket: {
    isFemale: true,
    heightM: 1.69,
    girth: 0.2,
    age: 0.3,
    bearing: { carries: -1, arms: "pocket" },
    skin: skins.light,
    hair: "bob",
    hairColours: brown,
    shirt: white,
    jacket: cloth(0x7a5a44),
    jacketHemM: 0.06,
    opensAtM: 1.25,
    trousers: cloth(0x42536e),
    legs: "tight",
    shoes: leather,
  },
  hu_woman_casual: {
    isFemale: true,
    heightM: 1.72,
    girth: -0.5,
    age: 0,
    bearing: { carries: 1, arms: "hip" },
    skin: skins.dark,
    hair: "bun",
    hairColours: black,
    shirt: cloth(0xa8606a),
    trousers: cloth(0x2c2e35),
    legs: "tight",
    shoes: trainers,
  },
  hu_woman_blouse: {
    isFemale: true,
    heightM: 1.66,
    girth: 0,
    age: 0.2,
    bearing: { carries: -1, arms: "folded" },
    skin: skins.light,
    hair: "long",
    hairColours: [0x4f3518, 0x94703f, 0xc8a469],
    shirt: cloth(0xb9c6cf),
    trousers: cloth(0x3c465c),
    legs: "skirt",
    shoes: leather,
  },
  hu_woman_senior: {
    isFemale: true,
    heightM: 1.59,
    girth: 1,
    belly: 0.5,
    age: 1,
    bearing: { carries: 1, arms: "shading", stoop: 0.6 },
    skin: skins.tanned,
    hair: "bob",
    hairColours: grey,
    shirt: cloth(0x7a6c86),
    trousers: cloth(0x6b6355),
    legs: "loose",
    shoes: leather,
  },
  hu_man_suit: {
    isFemale: false,
    heightM: 1.83,
    girth: 0.2,
    age: 0.4,
    bearing: { carries: 1, arms: "pocket" },
    skin: skins.light,
    hair: "short",
    hairColours: brown,
    shirt: white,
    jacket: cloth(0x343a47),
    jacketHemM: 0.11,
    trousers: cloth(0x343a47),
    legs: "loose",
    shoes: [0x0c0a09, 0x221c19, 0x4a403a],
  },
  hu_man_sleeves: {
    isFemale: false,
    heightM: 1.77,
    girth: -0.6,
    age: 0,
    bearing: { carries: -1, arms: "folded" },
    skin: skins.tanned,
    hair: "curls",
    hairColours: black,
    shirt: cloth(0x4b7a70),
    trousers: cloth(0x3c4048),
    legs: "loose",
    shoes: trainers,
  },
  hu_man_shirt: {
    isFemale: false,
    heightM: 1.87,
    girth: 0.8,
    belly: 1,
    age: 0.3,
    bearing: { carries: 1, arms: "hip" },
    skin: skins.dark,
    hair: "short",
    hairColours: black,
    shirt: cloth(0x9fb0bd),
    trousers: cloth(0x857558),
    legs: "loose",
    shoes: leather,
  },
  hu_man_senior: {
    isFemale: false,
    heightM: 1.76,
    girth: 0.5,
    belly: 0.3,
    age: 1,
    bearing: { carries: -1, arms: "behind", stoop: 1 },
    skin: skins.light,
    hair: "hat",
    hairColours: grey,
    shirt: cloth(0xb0a088),
    jacket: cloth(0x5b5f49),
    jacketHemM: 0.08,
    opensAtM: 1.27,
    trousers: cloth(0x5f5a52),
    legs: "loose",
    shoes: leather,
  },
  hu_man_jacket: {
    isFemale: false,
    heightM: 1.82,
    girth: 0.2,
    age: 0.3,
    bearing: { carries: -1 },
    skin: skins.warm,
    hair: "short",
    hairColours: [0x3a2413, 0x74502f, 0xa27a52],
    shirt: cloth(0x70757c),
    jacket: cloth(0xa8643f),
    jacketHemM: 0.05,
    opensAtM: 1.4,
    trousers: cloth(0x55574a),
    legs: "loose",
    shoes: [0x16120f, 0x5e4d3c, 0x8f7a62],
  },
};

import type { Ramp } from "../kit/ramp";

/** How somebody is built and dressed. Each colour runs from folds to light. */
export interface PersonLook {
  isFemale: boolean;
  heightM: number;
  girth: number;
  age: number;
  skin: Ramp;
  hair: "short" | "long" | "bob" | "bun" | "hat";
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
const denim: Ramp = [0x1d2b42, 0x3a5075, 0x5d769c];
const leather: Ramp = [0x1a1411, 0x3d2d24, 0x6a5242];
const trainers: Ramp = [0x55585c, 0xb9bcbf, 0xf0f0ee];

/** Everybody whom the program lets pass by, by the name of the file. */
export const people: Record<string, PersonLook> = {
  hu_woman_jacket: {
    isFemale: true, heightM: 1.69, girth: 0, age: 0.3, skin: skins.light, hair: "bob", hairColours: brown,
    shirt: white, jacket: [0x3b2418, 0x7e5236, 0xa97a55], jacketHemM: 0.06, trousers: denim, legs: "tight", shoes: leather,
  },
  hu_woman_casual: {
    isFemale: true, heightM: 1.72, girth: -0.4, age: 0, skin: skins.dark, hair: "bun", hairColours: black,
    shirt: [0x5c2231, 0xb34a5e, 0xdc8490], trousers: [0x111216, 0x26282f, 0x444752], legs: "tight", shoes: trainers,
  },
  hu_woman_blouse: {
    isFemale: true, heightM: 1.66, girth: 0, age: 0.2, skin: skins.light, hair: "long", hairColours: [0x4f3518, 0x94703f, 0xc8a469],
    shirt: [0x7d93a6, 0xbcd0de, 0xecf3f7], trousers: [0x1c2233, 0x35405c, 0x58658a], legs: "skirt", shoes: leather,
  },
  hu_woman_senior: {
    isFemale: true, heightM: 1.59, girth: 0.7, age: 1, skin: skins.tanned, hair: "bob", hairColours: grey,
    shirt: [0x3f2c52, 0x765a92, 0xa78cc0], trousers: [0x3a352e, 0x6b6355, 0x958b7a], legs: "loose", shoes: leather,
  },
  hu_man_suit: {
    isFemale: false, heightM: 1.83, girth: 0, age: 0.4, skin: skins.light, hair: "short", hairColours: brown,
    shirt: white, jacket: [0x12151d, 0x2a303e, 0x475063], jacketHemM: 0.11, trousers: [0x12151d, 0x2a303e, 0x475063], legs: "loose", shoes: [0x0c0a09, 0x221c19, 0x4a403a],
  },
  hu_man_sleeves: {
    isFemale: false, heightM: 1.77, girth: -0.2, age: 0, skin: skins.tanned, hair: "short", hairColours: black,
    shirt: [0x14463f, 0x2b8173, 0x5fb5a4], trousers: [0x1b1d22, 0x383c45, 0x5b606c], legs: "loose", shoes: trainers,
  },
  hu_man_shirt: {
    isFemale: false, heightM: 1.87, girth: 0.1, age: 0.2, skin: skins.dark, hair: "short", hairColours: black,
    shirt: [0x5d7186, 0x9fb5c9, 0xd6e2ec], trousers: [0x4b3f2c, 0x8a7756, 0xb7a27c], legs: "loose", shoes: leather,
  },
  hu_man_senior: {
    isFemale: false, heightM: 1.76, girth: 0.6, age: 1, skin: skins.light, hair: "hat", hairColours: grey,
    shirt: [0x6b5d4c, 0xb0a088, 0xdccfb8], jacket: [0x2c2f22, 0x575c42, 0x81876a], jacketHemM: 0.08, opensAtM: 1.27, trousers: [0x33302c, 0x5f5a52, 0x88827a], legs: "loose", shoes: leather,
  },
  hu_man_jacket: {
    isFemale: false, heightM: 1.82, girth: 0.1, age: 0.3, skin: skins.warm, hair: "short", hairColours: [0x3a2413, 0x74502f, 0xa27a52],
    shirt: [0x3a3d42, 0x70757c, 0xa4a9b0], jacket: [0x6e2a10, 0xcb5a24, 0xec8f55], jacketHemM: 0.05, opensAtM: 1.4, trousers: [0x2c2d26, 0x55574a, 0x7d806f], legs: "loose", shoes: [0x2b241d, 0x5e4d3c, 0x8f7a62],
  },
};

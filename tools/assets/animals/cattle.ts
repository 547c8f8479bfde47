import { smoothStep } from "../../../src/core/easing";
import { noise3 } from "../kit/noise";
import type { Point } from "../kit/vectors";
import type { Coat, QuadrupedForm } from "./form";

const white = [0x8d8374, 0xd2c8b6, 0xf3ecdf] as const;
const pink = [0x7d564a, 0xc0917f, 0xdcb5a4] as const;
const horn = [0x2a241f, 0x6a5d49, 0xd8ccae] as const;

/** Brown with a white face, white legs and a white belly, as on alpine pastures. */
const fleckvieh: Coat = {
  main: [0x3a2013, 0x84502f, 0xa96f45],
  muzzle: pink,
  horn,
  patches: {
    ramp: white,
    at: ([x, y, z]: Point) => {
      const face = 3 * (z - 1.16) - 30 * Math.max(0, Math.abs(x) - 0.15);
      const legs = 3 * (0.46 - y) + 0.4 * (noise3(x * 5, 1, z * 5) - 0.5);
      const belly = 2 * (0.68 - y) - 2 * Math.abs(x) + 0.1;
      const spots =
        0.75 * noise3(x * 1.5 + 7, y * 1.9, z * 2.1 + 2, 5) +
        0.16 * noise3(x * 4, y * 4, z * 4, 9) -
        0.53 -
        0.3 * smoothStep(0.4, 0.8, z);
      return Math.max(face, legs, belly, spots);
    },
  },
};

const cow: QuadrupedForm = {
  trunk: [
    [-0.84, 1.25, 1.02, 0.09],
    [-0.74, 1.33, 0.84, 0.22],
    [-0.5, 1.365, 0.74, 0.32],
    [-0.2, 1.33, 0.62, 0.38],
    [0.12, 1.315, 0.58, 0.395],
    [0.42, 1.335, 0.6, 0.33],
    [0.62, 1.345, 0.66, 0.235],
    [0.8, 1.25, 0.76, 0.15],
  ],
  neck: { from: [1, 0.6], to: [1.26, 1.13], radii: [0.29, 0.15], deep: 1.7, bends: 0.8 },
  head: { length: 0.49, pitch: 0.82, radii: [0.152, 0.122], deep: 1 },
  ears: { length: 0.35, up: 0.1, width: 0.105, back: 0.5 },
  horns: {
    points: [
      [0.07, 0.11, 0],
      [0.18, 0.16, 0.03],
      [0.21, 0.25, 0.08],
    ],
    radius: 0.03,
  },
  tail: { from: [1.27, -0.8], length: 0.82, radius: 0.022, tuft: 0.2 },
  fore: { x: 0.17, top: [0.86, 0.52], knee: [0.42, 0.56], ankle: [0.12, 0.54], radii: [0.09, 0.056, 0.042] },
  hind: { x: 0.18, top: [0.86, -0.44], knee: [0.5, -0.68], ankle: [0.13, -0.62], radii: [0.1, 0.06, 0.045] },
  hoof: 0.062,
  udder: true,
  hipsM: 0.05,
  dewlapM: 0.1,
  coat: fleckvieh,
};

/** Grey-brown, with a light ring around a dark muzzle. */
const braunvieh: Coat = {
  main: [0x3d3228, 0x8f7a65, 0xb9a68f],
  muzzle: [0x1d1a19, 0x3a3431, 0x5a514c],
  horn,
  patches: { ramp: [0x6e604f, 0xab9a86, 0xd8cbb8], at: ([, y, z]) => 0.07 - Math.hypot(y - 0.92, z - 1.41) * 0.5 },
};

const black = [0x0d0c0c, 0x24211f, 0x4a4541] as const;
const slate = [0x1d1b1a, 0x39353a, 0x5c5658] as const;

/** Paler inside, or nobody would see them before a black neck. */
const blackEars = [0x8a7264, 0x423a35, 0x6a5f57] as const;

const blackCoat: Coat = {
  main: [0x100e0d, 0x2b2724, 0x574e48],
  muzzle: [0x2b2729, 0x5a5355, 0x857b7c],
  horn,
  ears: blackEars,
};
const creamCoat: Coat = { main: [0x83745c, 0xcfbe9d, 0xeee3cc], muzzle: pink, horn };
/** Black and white, no two sides alike. */
const spottedCoat: Coat = {
  main: black,
  muzzle: slate,
  horn,
  ears: blackEars,
  patches: {
    ramp: white,
    at: ([x, y, z]) => {
      const legs = 2 * (0.5 - y);
      const blaze = 0.045 - Math.abs(x) - 3 * Math.max(0, 1.2 - z);
      const spots =
        0.8 * noise3(x * 1.7 + 3, y * 2, z * 2.4 + 4, 12) +
        0.3 * noise3(x * 4, y * 4, z * 4, 9) -
        0.56 -
        0.35 * smoothStep(0.85, 1.1, z);
      return Math.max(legs, blaze, spots);
    },
  },
};

const bull: QuadrupedForm = {
  ...cow,
  trunk: [
    [-0.88, 1.28, 1, 0.11],
    [-0.77, 1.34, 0.86, 0.22],
    [-0.5, 1.35, 0.79, 0.29],
    [-0.2, 1.36, 0.7, 0.36],
    [0.12, 1.4, 0.6, 0.43],
    [0.42, 1.46, 0.55, 0.42],
    [0.66, 1.47, 0.56, 0.34],
    [0.86, 1.33, 0.65, 0.22],
  ],
  neck: { from: [1.05, 0.66], to: [1.24, 1.29], radii: [0.4, 0.23], deep: 1.4, bends: 0.8 },
  head: { length: 0.47, pitch: 0.9, radii: [0.175, 0.132], deep: 0.96 },
  // The hump above its shoulders.
  mane: { from: [1.34, 0.48], to: [1.38, 0.92], radius: 0.175 },
  dewlapM: 0.13,
  horns: {
    points: [
      [0.1, 0.13, 0],
      [0.26, 0.17, 0.03],
      [0.33, 0.28, 0.1],
    ],
    radius: 0.045,
  },
  fore: { x: 0.22, top: [0.88, 0.54], knee: [0.42, 0.57], ankle: [0.12, 0.55], radii: [0.115, 0.068, 0.052] },
  hind: { x: 0.22, top: [0.88, -0.46], knee: [0.5, -0.7], ankle: [0.13, -0.64], radii: [0.12, 0.07, 0.052] },
  hoof: 0.072,
  udder: false,
  hipsM: undefined,
  coat: { main: [0x1d1410, 0x4a3023, 0x73503c], muzzle: slate, horn },
};

export const cattle: Record<string, QuadrupedForm> = {
  an_cow: cow,
  an_cow_black: { ...cow, horns: undefined, coat: blackCoat },
  an_cow_cream: { ...cow, coat: creamCoat },
  an_cow_spotted: { ...cow, horns: undefined, coat: spottedCoat },
  an_bull: bull,
  cow: { ...cow, coat: braunvieh },
};

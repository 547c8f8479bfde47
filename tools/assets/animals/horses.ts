import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import type { Coat, QuadrupedForm } from "./form";

/** Tail and lower legs have the colour of the mane. */
const hairAt = ([, y, z]: Point) => Math.max(-0.79 - z, 0.5 * (0.42 - y));

const coat = (main: Ramp, hair: Ramp, muzzle: Ramp): Coat => ({
  main,
  muzzle,
  horn: [0x1f1a17, 0x4a4038, 0x7a6c5e],
  mane: hair,
  patches: { ramp: hair, at: hairAt },
});
const dark = [0x100d0c, 0x26201d, 0x4a413b] as const;

const horse: QuadrupedForm = {
  trunk: [
    [-0.8, 1.4, 1.1, 0.1],
    [-0.69, 1.52, 0.96, 0.22],
    [-0.45, 1.58, 0.87, 0.275],
    [-0.15, 1.535, 0.83, 0.275],
    [0.15, 1.525, 0.79, 0.285],
    [0.42, 1.58, 0.79, 0.25],
    [0.6, 1.59, 0.86, 0.2],
    [0.78, 1.38, 0.98, 0.13],
  ],
  neck: { from: [1.16, 0.6], to: [1.82, 1.16], radii: [0.27, 0.112], deep: 1.8 },
  head: { length: 0.56, pitch: 0.9, radii: [0.132, 0.072], deep: 1.35 },
  ears: { length: 0.17, up: 1.25, width: 0.036 },
  mane: { from: [1.6, 0.72], to: [1.83, 1.14], radius: 0.06, fallM: 0.27 },
  tail: { from: [1.45, -0.74], length: 0.9, radius: 0.05, tuft: 0, brush: 0.085 },
  fore: { x: 0.14, top: [1, 0.52], knee: [0.5, 0.54], ankle: [0.15, 0.52], radii: [0.088, 0.05, 0.036] },
  hind: { x: 0.15, top: [1, -0.44], knee: [0.58, -0.7], ankle: [0.16, -0.63], radii: [0.105, 0.054, 0.038] },
  hoof: 0.06,
  coat: coat([0x33190e, 0x74401f, 0x9c6236], dark, dark),
};

/** Grey, with a dark mane and tail, and a light belly and muzzle. */
const donkeyCoat: Coat = {
  main: [0x35312d, 0x776f67, 0xa0978d],
  muzzle: [0x77706a, 0xb8b0a6, 0xddd6cb],
  horn: dark,
  patches: {
    ramp: [0x8d857b, 0xc9c0b4, 0xe6dfd4],
    at: ([x, y, z]) => {
      const muzzle = 0.13 - Math.hypot(x, y - 0.93, z - 1.08);
      const belly = Math.min(0.64 - y, y - 0.5, 2 * (z + 0.5)) - 0.3 * Math.abs(x);
      return Math.max(muzzle, belly);
    },
  },
  more: [
    {
      isFine: true,
      ramp: [0x14110f, 0x2e2925, 0x4d463f],
      at: ([x, y, z]) => {
        const mane = 0.075 - Math.abs(0.68 * (y - 1.13) - 0.73 * (z - 0.56)) - 1.5 * Math.max(0, 1.1 - y) - Math.abs(x);
        const tail = Math.min(-0.59 - z, 0.7 - y);
        return Math.max(mane, tail);
      },
    },
  ],
};

/** Small and stout, with a heavy head, long ears and a tail like a cow's. */
const donkey: QuadrupedForm = {
  trunk: [
    [-0.62, 1, 0.77, 0.07],
    [-0.54, 1.07, 0.68, 0.155],
    [-0.34, 1.1, 0.61, 0.2],
    [-0.08, 1.06, 0.555, 0.22],
    [0.16, 1.055, 0.54, 0.215],
    [0.36, 1.09, 0.56, 0.18],
    [0.5, 1.08, 0.62, 0.135],
    [0.6, 0.96, 0.7, 0.09],
  ],
  neck: { from: [0.85, 0.48], to: [1.22, 0.82], radii: [0.17, 0.095], deep: 1.65 },
  head: { length: 0.44, pitch: 0.8, radii: [0.095, 0.056], deep: 1.25 },
  ears: { length: 0.27, up: 1.2, width: 0.042 },
  mane: { from: [1.08, 0.5], to: [1.31, 0.78], radius: 0.035 },
  tail: { from: [1, -0.57], length: 0.58, radius: 0.02, tuft: 0.2 },
  fore: { x: 0.105, top: [0.7, 0.38], knee: [0.36, 0.4], ankle: [0.11, 0.385], radii: [0.064, 0.038, 0.027] },
  hind: { x: 0.11, top: [0.72, -0.34], knee: [0.42, -0.54], ankle: [0.115, -0.48], radii: [0.078, 0.041, 0.028] },
  hoof: 0.042,
  coat: donkeyCoat,
};

export const horses: Record<string, QuadrupedForm> = {
  an_horse: horse,
  an_horse_white: {
    ...horse,
    coat: coat([0x85807a, 0xcfcac2, 0xefebe4], [0x8f8a82, 0xd9d5cc, 0xf6f3ec], [0x4a4442, 0x7d7370, 0xa79d98]),
  },
  an_donkey: donkey,
  an_horse_black: { ...horse, coat: coat([0x0d0b0b, 0x272222, 0x504847], [0x090808, 0x171414, 0x332e2d], dark) },
};

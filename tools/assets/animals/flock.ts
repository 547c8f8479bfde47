import type { Coat, QuadrupedForm } from "./form";

const bare = [0x171310, 0x332b26, 0x574c44] as const;

/** A white fleece, with a bare black face and black legs. */
const white: Coat = {
  main: [0x857c6b, 0xccc2ae, 0xece5d6],
  muzzle: [0x14110f, 0x2b2522, 0x4a423c],
  horn: [0x1f1b18, 0x3b342e, 0x5c5248],
  ears: bare,
  patches: { ramp: bare, at: ([, y, z]) => Math.max(z - 0.55, 0.3 - y) },
};

const sheep: QuadrupedForm = {
  trunk: [
    [-0.5, 0.7, 0.52, 0.07],
    [-0.42, 0.76, 0.44, 0.15],
    [-0.2, 0.775, 0.39, 0.19],
    [0.05, 0.76, 0.37, 0.2],
    [0.25, 0.765, 0.39, 0.175],
    [0.38, 0.73, 0.45, 0.12],
  ],
  neck: { from: [0.62, 0.35], to: [0.89, 0.55], radii: [0.105, 0.06], deep: 1.2 },
  head: { length: 0.25, pitch: 0.72, radii: [0.074, 0.046], deep: 1.1 },
  ears: { length: 0.19, up: 0.02, width: 0.046, back: 0.15 },
  tail: { from: [0.7, -0.47], length: 0.24, radius: 0.03, tuft: 0.06 },
  fore: { x: 0.1, top: [0.5, 0.2], knee: [0.25, 0.21], ankle: [0.07, 0.2], radii: [0.048, 0.03, 0.022] },
  hind: { x: 0.11, top: [0.52, -0.28], knee: [0.29, -0.4], ankle: [0.075, -0.36], radii: [0.052, 0.03, 0.023] },
  hoof: 0.03,
  woolM: 0.045,
  coat: white,
};

const black: Coat = {
  main: [0x16120f, 0x362d27, 0x5d5047],
  muzzle: [0x0f0d0c, 0x231f1d, 0x413b37],
  horn: white.horn,
  patches: { ramp: [0x0d0b0a, 0x1f1b19, 0x3d3632], at: white.patches!.at },
};

/** A ball of wool with a thick, upright neck, a short face, and a mop between the ears. */
const alpaca: QuadrupedForm = {
  trunk: [
    [-0.57, 0.84, 0.62, 0.07],
    [-0.48, 0.92, 0.54, 0.15],
    [-0.2, 0.95, 0.5, 0.18],
    [0.05, 0.935, 0.48, 0.185],
    [0.25, 0.95, 0.49, 0.17],
    [0.38, 0.9, 0.55, 0.13],
  ],
  neck: { from: [0.82, 0.34], to: [1.44, 0.47], radii: [0.14, 0.075], deep: 1.02, bends: 0.8 },
  head: { length: 0.24, pitch: 0.3, radii: [0.08, 0.04], deep: 1.05 },
  ears: { length: 0.24, up: 1.1, width: 0.04 },
  mane: { from: [1.5, 0.46], to: [1.555, 0.55], radius: 0.08 },
  tail: { from: [0.84, -0.56], length: 0.2, radius: 0.04, tuft: 0.08 },
  fore: { x: 0.1, top: [0.6, 0.27], knee: [0.33, 0.29], ankle: [0.09, 0.28], radii: [0.075, 0.06, 0.046] },
  hind: { x: 0.105, top: [0.62, -0.28], knee: [0.37, -0.42], ankle: [0.095, -0.37], radii: [0.082, 0.06, 0.046] },
  hoof: 0.036,
  woolM: 0.052,
  coat: {
    main: [0x6d4b2e, 0xc0946a, 0xe2c49d],
    muzzle: [0x2f2621, 0x5f5048, 0x8c7b70],
    horn: white.horn,
    patches: {
      ramp: [0x7d5c3e, 0xcaa57d, 0xe8d0ae],
      at: ([x, y, z]) => Math.min(z - 0.6, y - 1.2, 0.055 - Math.abs(x) + 0.3 * (1.5 - y)),
    },
  },
};

export const flock: Record<string, QuadrupedForm> = {
  an_sheep: sheep,
  an_sheep_black: { ...sheep, coat: black },
  an_alpaca: alpaca,
};

import type { Coat, QuadrupedForm } from "./form";

/** A white fleece, with a bare face and bare legs. */
const white: Coat = {
  main: [0x6b6355, 0xbdb29c, 0xe4dccb], muzzle: [0x3a3230, 0x6e5f58, 0x94837a], horn: [0x1f1b18, 0x3b342e, 0x5c5248],
  patches: { ramp: [0x3f3833, 0x8a7d6f, 0xb5a897], at: ([, y, z]) => Math.max(z - 0.56, 0.3 - y) },
};

const sheep: QuadrupedForm = {
  trunk: [[-0.5, 0.7, 0.52, 0.07], [-0.42, 0.76, 0.44, 0.15], [-0.2, 0.775, 0.39, 0.19], [0.05, 0.76, 0.37, 0.2], [0.25, 0.765, 0.39, 0.175], [0.38, 0.73, 0.45, 0.12]],
  neck: { from: [0.63, 0.28], to: [0.93, 0.52], radii: [0.125, 0.075], deep: 1.35 },
  head: { length: 0.245, pitch: 0.75, radii: [0.066, 0.04], deep: 1.15 },
  ears: { length: 0.12, up: -0.2, width: 0.03 },
  tail: { from: [0.7, -0.47], length: 0.24, radius: 0.03, tuft: 0.06 },
  fore: { x: 0.1, top: [0.5, 0.24], knee: [0.25, 0.26], ankle: [0.07, 0.25], radii: [0.048, 0.03, 0.022] },
  hind: { x: 0.11, top: [0.52, -0.28], knee: [0.29, -0.4], ankle: [0.075, -0.36], radii: [0.052, 0.03, 0.023] },
  hoof: 0.03, woolM: 0.045, coat: white,
};

const black: Coat = {
  main: [0x16120f, 0x362d27, 0x5d5047], muzzle: [0x0f0d0c, 0x231f1d, 0x413b37], horn: white.horn,
  patches: { ramp: [0x0d0b0a, 0x1f1b19, 0x3d3632], at: white.patches!.at },
};

/** Its neck stands up like a chimney, with a tuft between the ears. */
const alpaca: QuadrupedForm = {
  trunk: [[-0.52, 0.84, 0.62, 0.07], [-0.44, 0.92, 0.54, 0.15], [-0.2, 0.95, 0.5, 0.185], [0.05, 0.935, 0.48, 0.195], [0.25, 0.94, 0.5, 0.165], [0.38, 0.88, 0.56, 0.12]],
  neck: { from: [0.84, 0.35], to: [1.49, 0.56], radii: [0.1, 0.072], deep: 1.15, bends: 0.8 },
  head: { length: 0.26, pitch: 0.32, radii: [0.07, 0.04], deep: 1.1 },
  ears: { length: 0.19, up: 1.2, width: 0.034 },
  mane: { from: [1.51, 0.54], to: [1.56, 0.61], radius: 0.068 },
  tail: { from: [0.84, -0.5], length: 0.2, radius: 0.04, tuft: 0.08 },
  fore: { x: 0.1, top: [0.6, 0.27], knee: [0.33, 0.29], ankle: [0.09, 0.28], radii: [0.058, 0.04, 0.03] },
  hind: { x: 0.105, top: [0.62, -0.28], knee: [0.37, -0.42], ankle: [0.095, -0.37], radii: [0.068, 0.041, 0.031] },
  hoof: 0.036, woolM: 0.045,
  coat: {
    main: [0x5f3f25, 0xb08255, 0xd9b68a], muzzle: [0x2f2621, 0x5f5048, 0x8c7b70], horn: white.horn,
    patches: { ramp: [0x8d7a62, 0xd2bfa3, 0xefe3cd], at: ([x, y, z]) => Math.min(z - 0.625, y - 1.2, 0.055 - Math.abs(x) + 0.3 * (1.5 - y)) },
  },
};

export const flock: Record<string, QuadrupedForm> = { an_sheep: sheep, an_sheep_black: { ...sheep, coat: black }, an_alpaca: alpaca };

import { noise3 } from "../kit/noise";
import type { Coat, QuadrupedForm } from "./form";

/** Red-brown in summer, with a white rump, a light belly and a white chin below a black nose. */
const roe: Coat = {
  main: [0x3f2717, 0x9c602e, 0xdcb484],
  muzzle: [0x151211, 0x2b2624, 0x4c4541],
  horn: [0x2a2019, 0x5f4c3a, 0xa8927a],
  contrast: 1.25,
  patches: {
    ramp: [0x8a7558, 0xcdb894, 0xefe3ca],
    at: ([x, y, z]) => {
      const rump = 0.105 - Math.hypot(x * 0.8, y - 0.665, (z + 0.45) * 1.2);
      const throat = 0.03 - Math.hypot(x, y - 0.82, z - 0.6);
      return Math.max(rump, throat);
    },
  },
};

/** A roebuck: short, with a rump higher than its shoulders, legs like sticks and large ears beside small antlers. */
const deer: QuadrupedForm = {
  trunk: [
    [-0.41, 0.7, 0.56, 0.05],
    [-0.345, 0.765, 0.5, 0.11],
    [-0.2, 0.79, 0.475, 0.125],
    [0, 0.765, 0.44, 0.13],
    [0.16, 0.745, 0.415, 0.12],
    [0.26, 0.725, 0.44, 0.09],
    [0.33, 0.67, 0.49, 0.06],
  ],
  neck: { from: [0.57, 0.25], to: [0.925, 0.46], radii: [0.088, 0.048], deep: 1.4 },
  head: { length: 0.215, pitch: 0.55, radii: [0.058, 0.027], deep: 1.1 },
  ears: { length: 0.16, up: 0.5, width: 0.047 },
  horns: {
    points: [
      [0.024, 0.04, 0],
      [0.045, 0.13, -0.015],
      [0.05, 0.215, -0.01],
    ],
    radius: 0.019,
    tines: [[1, [0.052, 0.18, 0.06]]],
  },
  tail: { from: [0.69, -0.43], length: 0.07, radius: 0.016, tuft: 0.03 },
  fore: { x: 0.06, top: [0.52, 0.2], knee: [0.29, 0.215], ankle: [0.08, 0.205], radii: [0.036, 0.0165, 0.0115] },
  hind: { x: 0.065, top: [0.55, -0.24], knee: [0.33, -0.39], ankle: [0.09, -0.34], radii: [0.05, 0.018, 0.0125] },
  hoof: 0.02,
  coat: roe,
};

/** Bristles, darker along the back and on the legs. */
const bristles: Coat = {
  main: [0x1f1814, 0x54453a, 0xa08b70],
  muzzle: [0x241d1b, 0x4b3f3b, 0x7a6a63],
  horn: [0x1a1512, 0xcabfa6, 0xefe7d4],
  contrast: 1.3,
  patches: {
    ramp: [0x120f0d, 0x2a221d, 0x4a3d33],
    at: ([x, y, z]) => {
      const legs = 0.27 - y;
      const back = 0.045 - Math.abs(x) - 2.5 * Math.max(0, 0.8 - y) + 0.05 * noise3(x * 9, y * 9, z * 9, 4);
      return Math.max(legs, back);
    },
  },
};

/** High in the shoulders, with bristles along them, and a head like a wedge. */
const boar: QuadrupedForm = {
  trunk: [
    [-0.63, 0.6, 0.46, 0.06],
    [-0.54, 0.69, 0.4, 0.135],
    [-0.32, 0.77, 0.37, 0.175],
    [0, 0.845, 0.33, 0.2],
    [0.22, 0.905, 0.32, 0.2],
    [0.4, 0.87, 0.37, 0.165],
    [0.52, 0.77, 0.43, 0.12],
  ],
  neck: { from: [0.64, 0.34], to: [0.67, 0.54], radii: [0.2, 0.15], deep: 1.25 },
  head: { length: 0.39, pitch: 0.56, radii: [0.118, 0.046], deep: 1.2 },
  ears: { length: 0.17, up: 1.05, width: 0.055 },
  horns: {
    points: [
      [0.045, -0.2, 0.26],
      [0.085, -0.17, 0.31],
      [0.09, -0.09, 0.3],
    ],
    radius: 0.017,
  },
  mane: { from: [0.79, -0.16], to: [0.83, 0.44], radius: 0.072 },
  tail: { from: [0.6, -0.62], length: 0.26, radius: 0.012, tuft: 0.07 },
  fore: { x: 0.11, top: [0.48, 0.26], knee: [0.24, 0.29], ankle: [0.08, 0.28], radii: [0.066, 0.032, 0.024] },
  hind: { x: 0.11, top: [0.5, -0.36], knee: [0.28, -0.5], ankle: [0.085, -0.46], radii: [0.08, 0.034, 0.025] },
  hoof: 0.036,
  snout: "straight tail",
  coat: bristles,
};

export const wild: Record<string, QuadrupedForm> = { an_deer: deer, an_boar: boar };

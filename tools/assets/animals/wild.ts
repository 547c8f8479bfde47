import { noise3 } from "../kit/noise";
import type { Coat, QuadrupedForm } from "./form";

const dark = [0x1a1512, 0x332a25, 0x5a4d44] as const;

/** Red-brown in summer, with a light rump, throat and belly. */
const roe: Coat = {
  main: [0x4a2a17, 0x96602f, 0xbf8a52], muzzle: [0x151211, 0x2b2624, 0x4c4541], horn: dark,
  patches: { ramp: [0x8a7558, 0xcdb894, 0xefe3ca], at: ([x, y, z]) => Math.max(0.085 - Math.hypot(x * 0.8, y - 0.65, (z + 0.46) * 1.3), Math.min(0.455 - y, 0.08 - Math.abs(x), 0.16 - Math.abs(z))) },
};

const deer: QuadrupedForm = {
  trunk: [[-0.43, 0.7, 0.55, 0.05], [-0.36, 0.755, 0.48, 0.11], [-0.2, 0.765, 0.45, 0.125], [0, 0.745, 0.415, 0.13], [0.18, 0.75, 0.41, 0.12], [0.28, 0.735, 0.45, 0.09], [0.35, 0.68, 0.5, 0.06]],
  neck: { from: [0.57, 0.27], to: [0.955, 0.46], radii: [0.09, 0.046], deep: 1.4 },
  head: { length: 0.245, pitch: 0.52, radii: [0.056, 0.026], deep: 1.15 },
  ears: { length: 0.14, up: 0.85, width: 0.034 },
  tail: { from: [0.69, -0.43], length: 0.07, radius: 0.016, tuft: 0.03 },
  fore: { x: 0.06, top: [0.52, 0.2], knee: [0.29, 0.22], ankle: [0.08, 0.21], radii: [0.04, 0.019, 0.013] },
  hind: { x: 0.065, top: [0.55, -0.24], knee: [0.33, -0.39], ankle: [0.09, -0.34], radii: [0.052, 0.021, 0.014] },
  hoof: 0.02, coat: roe,
};

/** Bristles, darker along the back and on the legs. */
const bristles: Coat = {
  main: [0x1f1915, 0x463a30, 0x75644f], muzzle: [0x241d1b, 0x4b3f3b, 0x6f605a], horn: [0x1a1512, 0x8a7d68, 0xe0d6c0],
  patches: { ramp: [0x120f0d, 0x2a221d, 0x4a3d33], at: ([x, y, z]) => Math.max(0.3 - y, 0.06 - Math.abs(x) - 2.5 * Math.max(0, 0.8 - y) + 0.05 * noise3(x * 9, y * 9, z * 9, 4)) },
};

/** High in the shoulders, with a head like a wedge. */
const boar: QuadrupedForm = {
  trunk: [[-0.62, 0.68, 0.46, 0.08], [-0.52, 0.76, 0.38, 0.16], [-0.3, 0.81, 0.34, 0.19], [0, 0.87, 0.31, 0.205], [0.22, 0.92, 0.31, 0.2], [0.4, 0.87, 0.36, 0.165], [0.52, 0.77, 0.43, 0.12]],
  neck: { from: [0.64, 0.34], to: [0.67, 0.54], radii: [0.2, 0.15], deep: 1.25 },
  head: { length: 0.37, pitch: 0.52, radii: [0.118, 0.05], deep: 1.2 },
  ears: { length: 0.15, up: 1.15, width: 0.045 },
  horns: { points: [[0.045, -0.185, 0.24], [0.075, -0.15, 0.28], [0.08, -0.09, 0.275]], radius: 0.014 },
  tail: { from: [0.66, -0.62], length: 0.26, radius: 0.012, tuft: 0.07 },
  fore: { x: 0.11, top: [0.48, 0.26], knee: [0.24, 0.29], ankle: [0.08, 0.28], radii: [0.07, 0.036, 0.027] },
  hind: { x: 0.11, top: [0.5, -0.36], knee: [0.28, -0.5], ankle: [0.085, -0.46], radii: [0.085, 0.038, 0.028] },
  hoof: 0.036, coat: bristles,
};

export const wild: Record<string, QuadrupedForm> = { an_deer: deer, an_boar: boar };

import type { Coat, QuadrupedForm } from "./form";

const dark = [0x14100e, 0x2a221e, 0x4b403a] as const;
const white = [0x8a8176, 0xd6cdbf, 0xf5efe5] as const;

/** White from the cheeks to the chest and at the tip of the tail, with black stockings. */
const red: Coat = {
  main: [0x4b2413, 0xa55a2a, 0xe0a96f],
  muzzle: dark,
  horn: dark,
  patches: {
    ramp: white,
    at: ([x, y, z]) => {
      const tip = -1.08 - z;
      const chest = Math.min(0.16 - Math.hypot(0.5 * x, y - 0.6, z - 0.56), z - 0.3);
      const cheeks = 0.085 - Math.hypot(0.4 * x, y - 0.71, z - 0.74);
      return Math.max(tip, chest, cheeks);
    },
  },
  more: [{ ramp: dark, at: ([, y]) => 0.3 - y }],
};

const fox: QuadrupedForm = {
  trunk: [
    [-0.56, 0.7, 0.5, 0.05],
    [-0.48, 0.76, 0.45, 0.1],
    [-0.2, 0.775, 0.44, 0.12],
    [0.1, 0.76, 0.41, 0.13],
    [0.3, 0.765, 0.41, 0.115],
    [0.44, 0.7, 0.47, 0.08],
  ],
  neck: { from: [0.63, 0.36], to: [0.83, 0.58], radii: [0.135, 0.1], deep: 1.1 },
  head: { length: 0.34, pitch: 0.32, radii: [0.108, 0.034], deep: 0.88 },
  ears: { length: 0.24, up: 1.2, width: 0.085 },
  tail: { from: [0.7, -0.52], length: 0.94, radius: 0.05, tuft: 0, lift: 0.88, brush: 0.125 },
  fore: { x: 0.07, top: [0.5, 0.27], knee: [0.28, 0.3], ankle: [0.07, 0.28], radii: [0.05, 0.03, 0.024] },
  hind: { x: 0.075, top: [0.53, -0.33], knee: [0.3, -0.49], ankle: [0.075, -0.43], radii: [0.068, 0.031, 0.025] },
  hoof: 0.034,
  enlarged: 2,
  coat: red,
};

/** Sits on its long hind feet, ready to leap. */
const rabbit: QuadrupedForm = {
  trunk: [
    [-0.44, 0.42, 0.16, 0.1],
    [-0.34, 0.57, 0.09, 0.19],
    [-0.12, 0.62, 0.08, 0.22],
    [0.12, 0.55, 0.1, 0.19],
    [0.28, 0.48, 0.15, 0.14],
    [0.36, 0.42, 0.2, 0.09],
  ],
  neck: { from: [0.38, 0.26], to: [0.57, 0.42], radii: [0.13, 0.095], deep: 1.1 },
  head: { length: 0.26, pitch: 0.4, radii: [0.105, 0.06], deep: 1.05 },
  ears: { length: 0.42, up: 1.35, width: 0.062 },
  tail: { from: [0.36, -0.42], length: 0.12, radius: 0.05, tuft: 0.14, lift: 1.6 },
  fore: { x: 0.085, top: [0.32, 0.22], knee: [0.18, 0.26], ankle: [0.05, 0.25], radii: [0.06, 0.042, 0.034] },
  hind: { x: 0.14, top: [0.32, -0.14], knee: [0.11, -0.32], ankle: [0.05, -0.1], radii: [0.12, 0.055, 0.045] },
  hoof: 0.045,
  enlarged: 3,
  coat: {
    main: [0x3d3022, 0x7d6850, 0xa9927a],
    muzzle: [0x5d4a3f, 0x9a8474, 0xc2b0a0],
    horn: [0x4d3f30, 0x8d7960, 0xb5a288],
    patches: { ramp: white, at: ([x, y, z]) => Math.max(-0.47 - z, 0.14 - y - 1.2 * Math.max(0, Math.abs(x) - 0.1)) },
  },
};

export const small: Record<string, QuadrupedForm> = { an_fox: fox, an_rabbit: rabbit };

import { noise3 } from "../kit/noise";
import type { Coat, QuadrupedForm } from "./form";

const horn = [0x2c2620, 0x62574a, 0x9a8c78] as const;

/** Pink, with dusty feet. */
const rosy: Coat = {
  main: [0x8c5a4c, 0xd39a87, 0xeec3b2],
  muzzle: [0x8a4f46, 0xc07f72, 0xdda396],
  horn,
  ears: [0xa96f60, 0xd1927f, 0xeab9a7],
  patches: { ramp: [0x78503f, 0xbd8a75, 0xd9ab97], at: ([x, y, z]) => 0.02 - y + 0.3 * noise3(x * 5, y * 3, z * 5, 8) },
};

const pig: QuadrupedForm = {
  trunk: [
    [-0.64, 0.72, 0.42, 0.1],
    [-0.54, 0.83, 0.33, 0.2],
    [-0.3, 0.885, 0.28, 0.235],
    [0, 0.885, 0.235, 0.25],
    [0.25, 0.86, 0.25, 0.235],
    [0.42, 0.81, 0.31, 0.2],
    [0.53, 0.73, 0.38, 0.14],
  ],
  neck: { from: [0.58, 0.36], to: [0.66, 0.56], radii: [0.22, 0.165], deep: 1.05 },
  head: { length: 0.35, pitch: 0.5, radii: [0.135, 0.082], deep: 1.02 },
  ears: { length: 0.23, up: 0.95, width: 0.085, back: -0.25 },
  tail: { from: [0.74, -0.64], length: 0.16, radius: 0.014, tuft: 0.03 },
  fore: { x: 0.135, top: [0.42, 0.3], knee: [0.2, 0.33], ankle: [0.075, 0.32], radii: [0.08, 0.048, 0.037] },
  hind: { x: 0.135, top: [0.46, -0.38], knee: [0.24, -0.52], ankle: [0.08, -0.48], radii: [0.1, 0.05, 0.038] },
  hoof: 0.044,
  snout: "curled tail",
  coat: rosy,
};

/** Light brown with a black line along the back and black legs, as in the Alps. */
const chamoisColoured: Coat = {
  main: [0x472a18, 0x8b5b35, 0xb48358],
  muzzle: [0x191513, 0x332b27, 0x574b44],
  horn,
  patches: {
    ramp: [0x14100e, 0x2b231e, 0x4c4038],
    at: ([x, y, z]) => Math.max(0.32 - y, 0.035 - Math.abs(x) - 3 * Math.max(0, 0.7 - y) - Math.max(0, z - 0.3)),
  },
};

const goat: QuadrupedForm = {
  trunk: [
    [-0.46, 0.66, 0.5, 0.06],
    [-0.39, 0.715, 0.42, 0.13],
    [-0.2, 0.735, 0.36, 0.16],
    [0.03, 0.72, 0.33, 0.175],
    [0.22, 0.735, 0.36, 0.145],
    [0.34, 0.7, 0.42, 0.1],
  ],
  neck: { from: [0.6, 0.26], to: [0.85, 0.47], radii: [0.11, 0.06], deep: 1.5 },
  head: { length: 0.26, pitch: 0.72, radii: [0.062, 0.034], deep: 1.15 },
  ears: { length: 0.15, up: -0.1, width: 0.032 },
  horns: {
    points: [
      [0.028, 0.05, 0.01],
      [0.045, 0.125, -0.03],
      [0.075, 0.145, -0.12],
      [0.105, 0.1, -0.19],
    ],
    radius: 0.027,
  },
  tail: { from: [0.68, -0.46], length: 0.1, radius: 0.018, tuft: 0.05 },
  fore: { x: 0.085, top: [0.48, 0.24], knee: [0.26, 0.26], ankle: [0.075, 0.25], radii: [0.046, 0.027, 0.02] },
  hind: { x: 0.095, top: [0.5, -0.26], knee: [0.3, -0.39], ankle: [0.08, -0.35], radii: [0.055, 0.028, 0.021] },
  hoof: 0.028,
  udder: false,
  beardM: 0.11,
  coat: chamoisColoured,
};

/** Heavier in front than a goat, with horns as long as its back is high. */
const ibex: QuadrupedForm = {
  ...goat,
  trunk: [
    [-0.49, 0.68, 0.5, 0.07],
    [-0.41, 0.745, 0.42, 0.15],
    [-0.2, 0.765, 0.37, 0.185],
    [0.03, 0.76, 0.345, 0.2],
    [0.22, 0.785, 0.37, 0.185],
    [0.37, 0.74, 0.43, 0.13],
  ],
  neck: { from: [0.62, 0.28], to: [0.86, 0.5], radii: [0.15, 0.088], deep: 1.4 },
  head: { length: 0.27, pitch: 0.62, radii: [0.072, 0.042], deep: 1.12 },
  horns: {
    points: [
      [0.042, 0.03, 0.03],
      [0.07, 0.19, 0.03],
      [0.115, 0.32, -0.07],
      [0.165, 0.36, -0.23],
      [0.205, 0.29, -0.38],
    ],
    radius: 0.055,
  },
  beardM: 0.07,
  coat: {
    main: [0x2f241b, 0x6b5540, 0x988064],
    muzzle: chamoisColoured.muzzle,
    horn,
    patches: { ramp: [0x1c1510, 0x3b2e24, 0x5f4e3f], at: ([, y]) => 0.36 - y },
  },
};

export const farmyard: Record<string, QuadrupedForm> = { an_pig: pig, an_goat: goat, an_ibex: ibex };

import { noise3 } from "../kit/noise";
import type { Point } from "../kit/vectors";
import type { Coat, QuadrupedForm } from "./form";

const dark = [0x1a1512, 0x332a25, 0x5a4d44] as const;
const antler = [0x3a2d22, 0x7a6650, 0xc0ae92] as const;

/** Above 0 in the long hair of a stag's neck, which ends in locks. */
const ruff = ([x, y, z]: Point) =>
  0.27 - Math.hypot(0.6 * x, y - 1.2, 0.9 * (z - 0.8)) + 0.12 * (noise3(x * 8, y * 8, z * 8, 6) - 0.5);

/** Red-brown, with a light rump and a dark mane as stags have it in autumn. */
const autumn: Coat = {
  main: [0x3a2013, 0x7d4d2c, 0xa9764a],
  muzzle: dark,
  horn: antler,
  patches: {
    ramp: [0x7c6444, 0xbd9d72, 0xdfc69d],
    at: ([x, y, z]) => 0.17 - Math.hypot(x * 0.8, y - 1.12, (z + 0.8) * 1.1),
  },
  more: [
    { ramp: [0x23160e, 0x4b3322, 0x6e5139], at: (place) => Math.max(ruff(place), 0.36 - place[1]) },
    {
      isFine: true,
      ramp: [0x2f1b10, 0x643f27, 0x8b6341],
      at: (place) => Math.max(ruff(place) + 0.08, 0.44 - place[1]),
    },
  ],
};

const stag: QuadrupedForm = {
  trunk: [
    [-0.8, 1.16, 0.92, 0.07],
    [-0.7, 1.26, 0.8, 0.17],
    [-0.44, 1.29, 0.75, 0.21],
    [-0.1, 1.25, 0.69, 0.225],
    [0.2, 1.27, 0.65, 0.215],
    [0.42, 1.31, 0.67, 0.18],
    [0.57, 1.27, 0.74, 0.135],
    [0.7, 1.12, 0.84, 0.09],
  ],
  neck: { from: [1.03, 0.56], to: [1.56, 0.9], radii: [0.21, 0.1], deep: 1.55, bends: 0.76 },
  head: { length: 0.42, pitch: 0.5, radii: [0.092, 0.046], deep: 1.15 },
  ears: { length: 0.21, up: 0.35, width: 0.045 },
  horns: {
    points: [
      [0.045, 0.06, 0.02],
      [0.17, 0.24, -0.12],
      [0.32, 0.46, -0.19],
      [0.4, 0.66, -0.12],
    ],
    radius: 0.034,
    tines: [
      [0, [0.12, 0.17, 0.27]],
      [1, [0.25, 0.36, 0.14]],
      [2, [0.28, 0.72, -0.02]],
      [2, [0.42, 0.6, -0.36]],
    ],
  },
  tail: { from: [1.13, -0.79], length: 0.16, radius: 0.025, tuft: 0.06 },
  mane: { from: [0.98, 0.72], to: [1.3, 0.86], radius: 0.09 },
  fore: { x: 0.115, top: [0.88, 0.42], knee: [0.48, 0.45], ankle: [0.13, 0.43], radii: [0.072, 0.036, 0.024] },
  hind: { x: 0.12, top: [0.9, -0.46], knee: [0.55, -0.7], ankle: [0.14, -0.62], radii: [0.095, 0.039, 0.026] },
  hoof: 0.036,
  coat: autumn,
};

/** Above 0 in a reindeer's pale mane: it covers the throat, and thins out towards back and flank. */
const bib = ([x, y, z]: Point) =>
  Math.min(z - 0.56 - 0.45 * (y - 0.86), 0.86 - z, 1.2 * (1.26 - y)) + 0.14 * (noise3(x * 8, y * 8, z * 8, 6) - 0.5);

/** Grey-brown, with a white neck and rump, and white above the hooves. */
const arctic: Coat = {
  main: [0x352d27, 0x6d5f53, 0x978a7c],
  muzzle: [0x2b2522, 0x5d534d, 0x8d827a],
  horn: [0x3d3128, 0x7d6b58, 0xb8a78f],
  patches: {
    ramp: [0x958c80, 0xd3cabd, 0xf1ebe1],
    at: (place) =>
      Math.max(
        bib(place),
        0.13 - place[1],
        0.13 - Math.hypot(place[0] * 0.8, place[1] - 0.95, (place[2] + 0.69) * 1.1),
      ),
  },
  more: [
    {
      isFine: true,
      ramp: [0x5f564c, 0x9c9184, 0xc2b7a9],
      at: (place) =>
        Math.max(
          bib(place) + 0.09,
          0.2 - place[1],
          0.19 - Math.hypot(place[0] * 0.8, place[1] - 0.95, (place[2] + 0.69) * 1.1),
        ),
    },
  ],
};

const reindeer: QuadrupedForm = {
  trunk: [
    [-0.69, 1, 0.78, 0.07],
    [-0.6, 1.08, 0.68, 0.16],
    [-0.36, 1.12, 0.61, 0.21],
    [-0.05, 1.11, 0.56, 0.235],
    [0.22, 1.12, 0.55, 0.225],
    [0.4, 1.13, 0.58, 0.185],
    [0.56, 1.03, 0.67, 0.125],
  ],
  neck: { from: [0.88, 0.45], to: [1.16, 0.86], radii: [0.2, 0.115], deep: 1.5, bends: 0.85 },
  head: { length: 0.37, pitch: 0.55, radii: [0.088, 0.062], deep: 1.15 },
  ears: { length: 0.13, up: 0.2, width: 0.036 },
  horns: {
    points: [
      [0.04, 0.06, -0.02],
      [0.13, 0.2, -0.25],
      [0.27, 0.46, -0.37],
      [0.37, 0.7, -0.22],
      [0.34, 0.86, 0.02],
    ],
    radius: 0.032,
    tines: [
      [0, [0.05, 0.1, 0.2]],
      [1, [0.2, 0.4, -0.02]],
      [2, [0.3, 0.58, -0.58]],
      [3, [0.41, 0.88, -0.3]],
      [3, [0.3, 0.72, 0.06]],
    ],
  },
  tail: { from: [0.98, -0.67], length: 0.14, radius: 0.03, tuft: 0.06 },
  mane: { from: [0.76, 0.58], to: [0.94, 0.82], radius: 0.08 },
  fore: { x: 0.115, top: [0.75, 0.34], knee: [0.4, 0.37], ankle: [0.11, 0.35], radii: [0.07, 0.04, 0.03] },
  hind: { x: 0.12, top: [0.78, -0.38], knee: [0.45, -0.58], ankle: [0.12, -0.52], radii: [0.088, 0.042, 0.032] },
  hoof: 0.05,
  coat: arctic,
};

export const antlered: Record<string, QuadrupedForm> = { an_stag: stag, an_reindeer: reindeer };

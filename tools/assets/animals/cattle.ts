import { smoothStep } from "../../../src/core/easing";
import { noise3 } from "../kit/noise";
import type { Point } from "../kit/vectors";
import type { Coat, QuadrupedForm } from "./form";

const white = [0x8d8374, 0xd2c8b6, 0xf3ecdf] as const;
const pink = [0x7d564a, 0xc0917f, 0xdcb5a4] as const;
const horn = [0x2a241f, 0x6a5d49, 0xd8ccae] as const;

/** Brown with a white face, white legs and a white belly, as on alpine pastures. */
const fleckvieh: Coat = {
  main: [0x3a2013, 0x84502f, 0xa96f45], muzzle: pink, horn,
  patches: {
    ramp: white,
    at: ([x, y, z]: Point) => Math.max(3 * (z - 1.16), 3 * (0.46 - y) + 0.4 * (noise3(x * 5, 1, z * 5) - 0.5), 2 * (0.68 - y) - 2 * Math.abs(x) + 0.1, 0.75 * noise3(x * 1.5 + 7, y * 1.9, z * 2.1 + 2, 5) + 0.35 * noise3(x * 4, y * 4, z * 4, 9) - 0.62 - 0.3 * smoothStep(0.4, 0.8, z)),
  },
};

const cow: QuadrupedForm = {
  trunk: [
    [-0.84, 1.25, 1.02, 0.09], [-0.74, 1.33, 0.84, 0.22], [-0.5, 1.365, 0.74, 0.32], [-0.2, 1.33, 0.62, 0.38], [0.12, 1.315, 0.58, 0.395], [0.42, 1.335, 0.6, 0.33],
    [0.62, 1.345, 0.66, 0.235], [0.8, 1.25, 0.76, 0.15],
  ],
  neck: { from: [1.04, 0.6], to: [1.35, 1.15], radii: [0.25, 0.15], deep: 1.6 },
  head: { length: 0.46, pitch: 0.8, radii: [0.132, 0.088], deep: 1.08 },
  ears: { length: 0.17, up: -0.12, width: 0.05 },
  horns: { points: [[0.07, 0.1, 0], [0.16, 0.13, 0.02], [0.2, 0.2, 0.06]], radius: 0.026 },
  tail: { from: [1.27, -0.8], length: 0.82, radius: 0.022, tuft: 0.2 },
  fore: { x: 0.17, top: [0.86, 0.52], knee: [0.42, 0.56], ankle: [0.12, 0.54], radii: [0.09, 0.056, 0.042] },
  hind: { x: 0.18, top: [0.86, -0.44], knee: [0.5, -0.68], ankle: [0.13, -0.62], radii: [0.1, 0.06, 0.045] },
  hoof: 0.062, udder: true, hipsM: 0.05, coat: fleckvieh,
};

/** Grey-brown, lighter along the back and around the muzzle. */
const braunvieh: Coat = {
  main: [0x2a211b, 0x6a5544, 0x917c68], muzzle: [0x1d1a19, 0x3a3431, 0x5a514c], horn,
  patches: { ramp: [0x6e604f, 0xab9a86, 0xd8cbb8], at: ([x, y, z]) => Math.max(0.07 - Math.hypot(y - 1.03, z - 1.4) * 0.5, 0.05 - Math.abs(x) - 2 * Math.max(0, 1.28 - y)) },
};

export const cattle: Record<string, QuadrupedForm> = { an_cow: cow, cow: { ...cow, coat: braunvieh } };

import type { GliderForm } from "./gliders";

const horn = [0x4a3a12, 0xb58f2c, 0xe0bf5c] as const;
const soot = [0x0f0c0a, 0x2a211a, 0x4a3b2f] as const;
const white = [0x99958c, 0xdedad0, 0xf8f6f0] as const;

/** Broad wings, held nearly level, with a golden neck. */
const eagle: GliderForm = {
  beak: 0.38,
  tail: [-0.5, 0.17],
  girth: 0.085,
  wing: [
    [0.05, 0.13, 0.15, -0.17],
    [0.28, 0.15, 0.19, -0.24],
    [0.52, 0.165, 0.22, -0.23],
    [0.7, 0.175, 0.17, -0.18],
  ],
  tip: [1.03, 0.2, 0],
  fingers: 6,
  lean: 0.3,
  beatS: 1.1,
  colours: {
    body: [0x1f150d, 0x4a3220, 0x6e4e34],
    head: [0x5a3a18, 0xa4743a, 0xcfa363],
    above: [0x20160e, 0x4c3522, 0x755640],
    below: [0x1c140e, 0x41301f, 0x665039],
    tips: soot,
    tail: [0x2a1e14, 0x57412d, 0x836a50],
    beak: horn,
  },
};

/** Short and round, light below the wings, with a short fan for a tail. */
const buzzard: GliderForm = {
  beak: 0.22,
  tail: [-0.32, 0.15],
  girth: 0.066,
  wing: [
    [0.04, 0.1, 0.1, -0.15],
    [0.18, 0.12, 0.14, -0.18],
    [0.33, 0.145, 0.15, -0.17],
    [0.47, 0.17, 0.11, -0.135],
  ],
  tip: [0.65, 0.205, 0],
  fingers: 5,
  lean: 0.3,
  beatS: 0.7,
  colours: {
    body: [0x2f2015, 0x694a30, 0x94714f],
    head: [0x2b1d13, 0x5d412b, 0x836348],
    above: [0x2a1d13, 0x5b4029, 0x836346],
    below: [0x7c6a54, 0xbda98c, 0xe3d5bd],
    tips: soot,
    tail: [0x4a3826, 0x8c7050, 0xb89c78],
    beak: horn,
  },
};

/** Long narrow wings, slightly bowed, with black tips. */
const gull: GliderForm = {
  beak: 0.24,
  tail: [-0.25, 0.07],
  girth: 0.06,
  wing: [
    [0.03, 0.085, 0.1, -0.11],
    [0.17, 0.125, 0.125, -0.09],
    [0.33, 0.14, 0.13, -0.055],
    [0.54, 0.115, 0.06, -0.055],
  ],
  tip: [0.73, 0.07, -0.09],
  fingers: 0,
  lean: 0.28,
  beatS: 0.55,
  colours: {
    body: white,
    head: white,
    above: [0x5f676e, 0x97a0a7, 0xbcc4ca],
    below: white,
    tips: [0x101113, 0x2a2c30, 0x4d5056],
    tail: white,
    beak: [0x8d6a10, 0xdcae28, 0xf2cf62],
  },
};

export const gliderForms: Record<string, GliderForm> = { an_eagle: eagle, an_buzzard: buzzard, an_gull: gull };

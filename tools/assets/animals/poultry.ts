import type { BirdForm } from "./birds";

const orange = [0x7d3f10, 0xc9701f, 0xe79a45] as const;
const white = [0x8f8a80, 0xd6d0c4, 0xf4f0e6] as const;
const brown = [0x33200f, 0x6f4a2a, 0xa57c50] as const;
const black = [0x0d0d0d, 0x24221f, 0x47423c] as const;

const hen: BirdForm = {
  breast: [0.215, 0.05, 0.078],
  rump: [0.225, -0.06, 0.07],
  tail: [0.355, -0.16, 0.018],
  neck: [
    [0.26, 0.08, 0.055],
    [0.35, 0.115, 0.028],
  ],
  head: [0.385, 0.125, 0.028],
  beak: { lengthM: 0.032, radius: 0.011 },
  wing: { at: [0.072, 0.225, -0.03], half: [0.02, 0.046, 0.085] },
  leg: { x: 0.038, top: [0.16, 0.005], radius: 0.007, toesM: 0.05 },
  comb: true,
  plumage: white,
  patches: [{ ramp: black, at: ([, y, z]) => Math.min(-0.115 - z, y - 0.27) }],
  beakRamp: orange,
  legRamp: orange,
};

/** A drake in spring: green head, white ring, brown breast. */
const drake: BirdForm = {
  breast: [0.115, 0.07, 0.07],
  rump: [0.115, -0.08, 0.062],
  tail: [0.15, -0.215, 0.012],
  neck: [
    [0.155, 0.11, 0.04],
    [0.225, 0.135, 0.026],
  ],
  head: [0.262, 0.15, 0.036],
  beak: { lengthM: 0.058, radius: 0.015 },
  wing: { at: [0.062, 0.13, -0.04], half: [0.022, 0.04, 0.115] },
  leg: { x: 0.035, top: [0.065, -0.03], radius: 0.007, toesM: 0.045 },
  plumage: [0x5d5850, 0x9f998e, 0xc9c4b8],
  // The green head, its white ring, the brown breast and the black rump.
  patches: [
    { ramp: [0x06200f, 0x135a33, 0x2f8a58], at: ([, y, z]) => Math.min(y - 0.205, z - 0.05) },
    { ramp: white, at: ([, y, z]) => Math.min(y - 0.192, z - 0.05) },
    { ramp: [0x2b140b, 0x5d3320, 0x86553a], at: ([, , z]) => z - 0.075 },
    { ramp: black, at: ([, , z]) => -0.145 - z },
  ],
  beakRamp: [0x7d6a14, 0xbfa62f, 0xdcc75c],
  legRamp: orange,
};

const goose: BirdForm = {
  breast: [0.31, 0.1, 0.135],
  rump: [0.31, -0.13, 0.115],
  tail: [0.36, -0.35, 0.02],
  neck: [
    [0.39, 0.17, 0.085],
    [0.52, 0.235, 0.052],
    [0.68, 0.225, 0.041],
  ],
  head: [0.74, 0.25, 0.05],
  beak: { lengthM: 0.085, radius: 0.034 },
  wing: { at: [0.118, 0.335, -0.07], half: [0.035, 0.075, 0.2] },
  leg: { x: 0.07, top: [0.22, -0.01], radius: 0.014, toesM: 0.085 },
  plumage: white,
  patches: [],
  beakRamp: orange,
  legRamp: orange,
};

const swan: BirdForm = {
  breast: [0.23, 0.2, 0.17],
  rump: [0.235, -0.2, 0.155],
  tail: [0.36, -0.61, 0.025],
  neck: [
    [0.31, 0.28, 0.1],
    [0.42, 0.4, 0.068],
    [0.53, 0.43, 0.054],
    [0.65, 0.4, 0.047],
    [0.77, 0.36, 0.043],
    [0.88, 0.365, 0.042],
  ],
  dip: [0.3, 0.85, 0.8, 0.45, -0.65, -0.85],
  head: [0.935, 0.42, 0.052],
  beak: { lengthM: 0.13, radius: 0.034 },
  wing: { at: [0.15, 0.33, -0.16], half: [0.075, 0.14, 0.36] },
  leg: { x: 0.07, top: [0.12, -0.1], radius: 0.014, toesM: 0.1 },
  plumage: white,
  patches: [{ ramp: black, at: ([, y, z]) => Math.min(z - 0.458, y - 0.8) }],
  beakRamp: orange,
  legRamp: black,
};

export const poultry: Record<string, BirdForm> = {
  an_chicken: hen,
  an_chicken_brown: { ...hen, plumage: brown },
  an_duck: drake,
  an_duck_f: {
    ...drake,
    plumage: brown,
    patches: [{ ramp: [0x5b4630, 0x8f7453, 0xb89c78], at: ([, y, z]) => Math.min(y - 0.2, z - 0.05) }],
    beakRamp: orange,
  },
  an_swan: swan,
  nb_hofgefluegel: goose,
};

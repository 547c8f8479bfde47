import type { RestingForm } from "./resting";

/** Sits up before its burrow, with its paws before the chest. */
const marmot: RestingForm = {
  body: [
    [0.095, -0.03, 0.095],
    [0.19, -0.008, 0.092],
    [0.3, 0.018, 0.052],
  ],
  head: [0.375, 0.045, 0.05],
  nose: [0.36, 0.092, 0.031],
  ears: 0.024,
  limbs: [
    [[0.06, 0.075, 0], [0.08, 0.05, 0.05], 0.05, 0.034],
    [[0.05, 0.265, 0.035], [0.062, 0.205, 0.08], 0.025, 0.017],
    [[0.062, 0.205, 0.08], [0.018, 0.235, 0.112], 0.017, 0.014],
    // Its full cheeks are built as limbs, too.
    [[0.024, 0.362, 0.035], [0.026, 0.352, 0.062], 0.036, 0.03],
  ],
  tail: [[0, 0.05, -0.09], [0, 0.042, -0.2], 0.026, 0.036],
  feet: { material: "huf", limbs: [[[0.075, 0.02, 0.04], [0.088, 0.01, 0.112], 0.026, 0.022]] },
  bow: 0.75,
  coat: {
    main: [0x3a2a1c, 0x7d6246, 0xab8f6e],
    muzzle: [0x15110f, 0x2d2622, 0x4d433c],
    horn: [0x1f1914, 0x40352b, 0x63554a],
    patches: {
      ramp: [0x6b5234, 0xb48f5f, 0xd9ba8c],
      at: ([x, y, z]) => Math.min(z - 0.035 - 0.25 * Math.abs(x), 0.32 - y, y - 0.08),
    },
    more: [{ ramp: [0x17120e, 0x33291f, 0x574837], at: ([, , z]) => -0.185 - z }],
  },
};

/** Lies on the beach with its head up, dark and spotted above, light below. */
const seal: RestingForm = {
  body: [
    [0.09, -0.68, 0.045],
    [0.14, -0.42, 0.125],
    [0.205, -0.06, 0.205],
    [0.23, 0.25, 0.19],
    [0.34, 0.46, 0.13],
  ],
  head: [0.44, 0.57, 0.108],
  nose: [0.412, 0.685, 0.055],
  limbs: [],
  feet: {
    material: "flosse",
    limbs: [
      [[0.12, 0.1, 0.28], [0.35, 0.02, 0.12], 0.06, 0.065],
      [[0.03, 0.1, -0.68], [0.13, 0.05, -0.88], 0.035, 0.065],
    ],
  },
  bow: 1.3,
  coat: {
    main: [0x26292b, 0x74756f, 0xd6d0bd],
    contrast: 2.2,
    muzzle: [0x17181a, 0x303234, 0x505355],
    horn: [0x2b2d2e, 0x595b59, 0x85867f],
  },
};

export const restingForms: Record<string, RestingForm> = { an_marmot: marmot, an_seal: seal };

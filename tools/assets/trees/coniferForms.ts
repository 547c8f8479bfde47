import type { ConiferForm } from "./conifer";

const bark = { spruce: [0x2f241d, 0x5d4736, 0x7d6650], grey: [0x38332d, 0x625a50, 0x877d70] };

const spruce: ConiferForm = {
  heightM: 16,
  radiusM: 3.7,
  base: 0.09,
  whorls: 22,
  boughs: 9,
  droop: 0.85,
  rise: 0.16,
  needles: [0x1b3a24, 0x35653c, 0x5b8f50, 0x93b96c],
  bark: bark.spruce,
};
const fir: ConiferForm = {
  heightM: 18,
  radiusM: 3.5,
  base: 0.12,
  whorls: 22,
  boughs: 9,
  droop: 0.42,
  rise: 0.1,
  taper: 0.7,
  breadth: 0.42,
  needles: [0x172e22, 0x2c5039, 0x4a7350, 0x7d9b74],
  bark: bark.grey,
};
const larch: ConiferForm = {
  heightM: 15,
  radiusM: 2.9,
  base: 0.16,
  whorls: 22,
  boughs: 9,
  droop: 0.6,
  rise: 0.3,
  taper: 0.95,
  breadth: 0.27,
  needles: [0x26442a, 0x43693a, 0x678b4c, 0x93ac6c],
  bark: bark.spruce,
};
const golden = [0x4a3a12, 0x8e6a1e, 0xbe9036, 0xdab662];
const snowy = [0x1c3a30, 0x335c4a, 0x557f66, 0x86a68c];

export const coniferForms: Record<"near" | "plain", Record<string, ConiferForm>> = {
  near: {
    tn_fichte: spruce,
    tn_fichte_jung: {
      ...spruce,
      heightM: 4.5,
      radiusM: 1.35,
      base: 0.05,
      droop: 0.55,
      rise: 0.25,
      needles: [0x23482a, 0x427846, 0x6ca25a, 0xa6c97a],
    },
    tn_tanne: fir,
    tn_laerche: larch,
    tn_laerche_gold: { ...larch, needles: golden },
    tn_zirbe: {
      heightM: 10,
      radiusM: 2.3,
      base: 0.1,
      whorls: 22,
      boughs: 9,
      droop: 0.12,
      rise: 0.3,
      taper: 0.5,
      breadth: 0.5,
      needles: [0x1c3426, 0x34593e, 0x587c54, 0x8aa376],
      bark: bark.grey,
    },
    tn_fichte_schnee: { ...spruce, heightM: 15, radiusM: 3.4, droop: 0.95, needles: snowy, snow: 0.8 },
    tn_tanne_schnee: { ...fir, heightM: 17, radiusM: 3.3, droop: 0.6, needles: snowy, snow: 0.8 },
  },
  plain: {
    tree_pine_a: { ...spruce, heightM: 13, radiusM: 2.9 },
    tree_pine_snow: { ...spruce, heightM: 9, radiusM: 2.3, needles: snowy, snow: 0.8 },
    tree_autumn_pine: { ...larch, heightM: 9, radiusM: 2.2, breadth: 0.32, needles: golden },
  },
};

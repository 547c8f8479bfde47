import type { FlatCrownForm } from "./flatCrown";

const pineNeedles = [0x1c3826, 0x35603c, 0x5c8a50, 0x94b274];
/** Grey below, and the red of young bark further up. */
const pineBark = [0x3a312b, 0x5e4c3f, 0x85644c, 0x9c7658];

const pine: FlatCrownForm = {
  heightM: 15,
  footM: 7.6,
  cushions: 9,
  cushionM: 1.9,
  spreadM: 2.3,
  flat: 0.55,
  trunkM: 0.26,
  lean: 0.5,
  crooked: 0.2,
  needles: pineNeedles,
  bark: pineBark,
};

export const flatCrownForms: Record<"near" | "plain", Record<string, FlatCrownForm>> = {
  near: {
    tn_kiefer: pine,
    tn_kiefer_knorrig: {
      heightM: 7,
      footM: 3.2,
      cushions: 17,
      cushionM: 1.05,
      spreadM: 2.7,
      flat: 0.62,
      domeM: 1.25,
      trunkM: 0.2,
      lean: 0.7,
      crooked: 0.18,
      needles: [0x1e3420, 0x395a34, 0x5d7f46, 0x8fa566],
      bark: [0x38312c, 0x5a4e45, 0x7b6b5e, 0x94836f],
    },
    tn_kiefer_schnee: { ...pine, heightM: 13, footM: 6, snow: 14 },
  },
  plain: {
    tree_d: {
      ...pine,
      heightM: 8,
      footM: 4.6,
      cushions: 6,
      cushionM: 1.7,
      spreadM: 1.7,
      flat: 0.5,
      trunkM: 0.2,
      lean: 0.3,
      needles: [0x22421f, 0x44702f, 0x72984a, 0xa7bf70],
    },
    tree_acacia: {
      heightM: 6,
      footM: 4.5,
      cushions: 7,
      cushionM: 1.6,
      spreadM: 2.3,
      flat: 0.26,
      trunkM: 0.17,
      lean: 0.4,
      crooked: 0.2,
      needles: [0x39451f, 0x66733a, 0x95994f, 0xbfbc78],
      bark: [0x40342a, 0x66543f, 0x8a7358],
    },
  },
};

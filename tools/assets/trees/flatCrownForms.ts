import type { FlatCrownForm } from "./flatCrown";

const pineNeedles = [0x1c3826, 0x35603c, 0x5c8a50, 0x94b274];
/** Grey below, and the red of young bark further up. */
const pineBark = [0x3d3129, 0x6a4c38, 0xa5663c, 0xc07c48];

const pine: FlatCrownForm = {
  heightM: 15, footM: 7.6, cushions: 9, cushionM: 1.9, spreadM: 2.3, flat: 0.55, trunkM: 0.26, lean: 0.5, crooked: 0.2, needles: pineNeedles, bark: pineBark,
};

export const flatCrownForms: Record<"near" | "plain", Record<string, FlatCrownForm>> = {
  near: {
    tn_kiefer: pine,
    tn_kiefer_knorrig: { ...pine, heightM: 7, footM: 2.9, cushions: 7, cushionM: 1.35, spreadM: 2, flat: 0.42, trunkM: 0.24, lean: 1.4, crooked: 0.55 },
    tn_kiefer_schnee: { ...pine, heightM: 13, footM: 6, snow: 0.75 },
  },
  plain: {
    tree_d: { ...pine, heightM: 8, footM: 4.6, cushions: 6, cushionM: 1.7, spreadM: 1.7, flat: 0.5, trunkM: 0.2, lean: 0.3, needles: [0x22421f, 0x44702f, 0x72984a, 0xa7bf70] },
    tree_acacia: {
      heightM: 6, footM: 4.5, cushions: 7, cushionM: 1.6, spreadM: 2.3, flat: 0.26, trunkM: 0.17, lean: 0.4, crooked: 0.2,
      needles: [0x39451f, 0x66733a, 0x95994f, 0xbfbc78], bark: [0x40342a, 0x66543f, 0x8a7358],
    },
  },
};

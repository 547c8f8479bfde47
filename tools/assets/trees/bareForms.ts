import type { BareForm } from "./bare";

const bark = {
  living: [0x2e2620, 0x55483c, 0x7b6b59],
  grey: [0x5a5148, 0x8b8073, 0xb5aa9a],
  birch: [0x24211f, 0x8d8880, 0xd8d4cc, 0xf1eee8],
};

const broad: BareForm = { levels: 3, forks: 5, spread: 0.75, shorter: 0.62, crooked: 0.2, lift: 0.25, sides: 8, free: 0.42, trunkM: 5.2, radiusM: 0.3, bark: bark.living };
const dead: BareForm = { levels: 2, forks: 5, spread: 0.85, shorter: 0.55, crooked: 0.42, lift: 0.1, sides: 8, free: 0.3, trunkM: 4.2, radiusM: 0.28, lean: 0.2, bark: bark.grey };

export const bareForms: Record<"near" | "plain", Record<string, BareForm>> = {
  near: {
    tn_laubbaum_kahl: broad,
    tn_laubbaum_kahl_schnee: { ...broad, snow: 0.8 },
    tn_fichte_duerr: { levels: 1, forks: 46, spread: 1.35, shorter: 0.16, crooked: 0.12, lift: -0.25, sides: 7, free: 0.14, trunkM: 11, radiusM: 0.2, lean: 0.03, bark: bark.grey },
    nb_baum_tot_gross: { ...dead, trunkM: 5, radiusM: 0.42 },
    nb_baum_tot_a: { ...dead, forks: 3, trunkM: 2, radiusM: 0.17, lean: 0.5 },
    nb_baum_tot_b: { ...dead, forks: 4, trunkM: 3.1, radiusM: 0.24 },
    nb_baum_tot_c: { ...dead, forks: 4, trunkM: 3, radiusM: 0.2, crooked: 0.6, lean: 0.35 },
  },
  plain: {
    dead_tree_a: { ...dead, levels: 3, forks: 4, trunkM: 2.8, radiusM: 0.24 },
    dead_tree_b: { ...dead, levels: 3, forks: 4, trunkM: 2.3, radiusM: 0.22, crooked: 0.6, lean: 0.4 },
    dead_tree_c: { ...dead, levels: 3, forks: 4, trunkM: 1.9, radiusM: 0.2, spread: 1.1 },
    dead_tree_snow: { ...dead, levels: 3, forks: 4, trunkM: 3.4, radiusM: 0.24, bark: bark.living, snow: 0.8 },
    birch_dead_snow: { ...broad, forks: 4, trunkM: 3.8, radiusM: 0.13, spread: 0.6, bark: bark.birch, isBirch: true, snow: 0.6 },
  },
};

import type { BareForm } from "./bare";

const bark = {
  living: [0x2e2620, 0x55483c, 0x7b6b59],
  grey: [0x5a5148, 0x8b8073, 0xb5aa9a],
  birch: [0x24211f, 0x8d8880, 0xd8d4cc, 0xf1eee8],
};

/** A living tree that has only shed its leaves. */
const broad: BareForm = {
  forks: [6, 6, 6],
  lengths: [1.35, 0.55, 0.5],
  spread: 0.72,
  crooked: 0.16,
  lift: 0.3,
  free: 0.55,
  taper: 0.85,
  sides: 8,
  trunkM: 3.6,
  radiusM: 0.3,
  bark: bark.living,
};
const dead: BareForm = {
  forks: [5, 4, 3],
  lengths: [0.9, 0.5, 0.4],
  spread: 0.85,
  crooked: 0.32,
  lift: 0.15,
  free: 0.45,
  taper: 0.7,
  sides: 8,
  trunkM: 3,
  radiusM: 0.25,
  lean: 0.12,
  bark: bark.grey,
};

export const bareForms: Record<"near" | "plain", Record<string, BareForm>> = {
  near: {
    tn_laubbaum_kahl: broad,
    tn_laubbaum_kahl_schnee: { ...broad, snow: 0.8 },
    tn_fichte_duerr: {
      forks: [36, 3],
      lengths: [0.2, 0.4],
      spread: 1.3,
      crooked: 0.1,
      lift: -0.3,
      free: 0.13,
      taper: 0.12,
      sides: 7,
      trunkM: 11,
      radiusM: 0.2,
      lean: 0.02,
      bark: bark.grey,
    },
    nb_baum_tot_gross: { ...dead, forks: [6, 5, 4], trunkM: 4, radiusM: 0.42 },
    nb_baum_tot_a: { ...dead, forks: [4, 3, 3], trunkM: 1.4, radiusM: 0.15, lean: 0.3 },
    nb_baum_tot_b: { ...dead, trunkM: 2.3, radiusM: 0.2 },
    nb_baum_tot_c: { ...dead, trunkM: 2.3, radiusM: 0.18, crooked: 0.5, lean: 0.25 },
  },
  plain: {
    dead_tree_a: { ...dead, trunkM: 2.5, radiusM: 0.24 },
    dead_tree_b: { ...dead, trunkM: 2, radiusM: 0.2, crooked: 0.5, lean: 0.3 },
    dead_tree_c: { ...dead, trunkM: 1.6, radiusM: 0.2, spread: 1.05 },
    dead_tree_snow: { ...dead, trunkM: 3.2, radiusM: 0.24, bark: bark.living, snow: 0.8 },
    birch_dead_snow: {
      ...dead,
      trunkM: 3.8,
      radiusM: 0.12,
      spread: 0.6,
      crooked: 0.12,
      lift: 0.3,
      bark: bark.birch,
      isBirch: true,
      snow: 0.6,
    },
  },
};

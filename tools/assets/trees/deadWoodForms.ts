import type { FallenForm, StumpForm } from "./deadWood";

const bark = [0x33291f, 0x5f4d3b, 0x87705a];
const old = [0x4a4238, 0x776b5b, 0x9d907d];
/** Bleached by sun and salt. */
const drifted = [0x80766a, 0xafa597, 0xd6cdbf];

const fallenTrunk: FallenForm = {
  sizeM: [4.4, 1.12, 1.9],
  radiusM: 0.24,
  bark: old,
  logs: 1,
  forks: [7, 3],
  isSawn: true,
};
const mossyStump: StumpForm = { heightM: 0.62, radiusM: 0.36, roots: 0.8, bark };

export const stumps: Record<"near" | "plain", Record<string, StumpForm>> = {
  near: {
    na_baumstumpf_a: mossyStump,
    na_baumstumpf_b: { heightM: 0.55, radiusM: 0.27, roots: 1.1, bark: old },
    na_baumstumpf_schnee: { ...mossyStump, snow: 1.3 },
  },
  plain: { tree_stump: { heightM: 0.6, radiusM: 0.32, roots: 0.9, bark } },
};

export const fallenWood: Record<"near" | "plain", Record<string, FallenForm>> = {
  near: { na_totholz: fallenTrunk, na_totholz_schnee: { ...fallenTrunk, snow: 1.1 } },
  plain: {
    nb_treibholz_a: { sizeM: [2.6, 0.6, 1.1], radiusM: 0.13, bark: drifted, logs: 1, forks: [5, 2] },
    nb_treibholz_b: { sizeM: [1.9, 0.6, 1.3], radiusM: 0.1, bark: drifted, logs: 2, forks: [4, 2] },
    nb_aeste: { sizeM: [1.7, 0.35, 1.5], radiusM: 0.035, bark: drifted, logs: 5, forks: [4, 2] },
  },
};

import type { BroadleafForm } from "./broadleaf";
import type { CypressForm } from "./cypress";
import type { TrunkForm } from "./trunks";

const bark = { oak: [0x2e261f, 0x5c4d3e, 0x85735c], smooth: [0x4d4a44, 0x7b766c, 0x9c968a], lime: [0x38332b, 0x655d50, 0x8f8675, 0xa39b8a], birch: [0x24211f, 0x8d8880, 0xd8d4cc, 0xf1eee8] };
const leaves = {
  oak: [0x1b3414, 0x38601f, 0x62883a, 0x99b158],
  lime: [0x1f3d17, 0x42732a, 0x74a242, 0xacc86a],
  beech: [0x16311a, 0x2f5c28, 0x568a3c, 0x8fb55a],
  maple: [0x24401a, 0x4a742c, 0x7da046, 0xb4c76c],
  birch: [0x2c4a1c, 0x587f2f, 0x8db04c, 0xc2d47c],
  willow: [0x33491f, 0x5f7c36, 0x93a956, 0xc3d088],
  olive: [0x34402c, 0x5d6b4a, 0x8b9873, 0xb9c3a2],
  cypress: [0x12261a, 0x24452a, 0x3e653a, 0x64864c],
  poplar: [0x1c3a18, 0x3c6a2a, 0x678f40, 0x9cb968],
};
/** Still green where little sun falls. */
const autumn = {
  oak: [0x33290f, 0x6e4a1c, 0xa06a2c, 0xc49450],
  beech: [0x3a2a10, 0x80501c, 0xb2702c, 0xcf9a50],
  maple: [0x3e2410, 0x86401e, 0xb45c2c, 0xd08c48],
  birch: [0x3c3c12, 0x7c6a1e, 0xb08c30, 0xcfb05c],
};

/** Hoar frost on the last leaves and twigs. */
const frosted = [0x7d7f88, 0xaab2be, 0xd7dfe8, 0xf7fafc];

/** Of a broad tree: strong boughs part just below its leaves, around one that goes on to its top. */
const spreading = (atM: number, boughs: number): TrunkForm["fork"] => ({ atM, boughs, hasLeader: true, head: 0.8, crookedM: 0.06 });

const oak: BroadleafForm = { footM: 2.5, topM: 12, radiusM: 6, widest: 0.36, fullness: 1.9, lobes: 0.9, trunkM: 0.42, leaves: leaves.oak, bark: bark.oak };
const beech: BroadleafForm = { footM: 2.9, topM: 14, radiusM: 4.5, widest: 0.38, fullness: 2.3, lobes: 0.25, trunkM: 0.34, leaves: leaves.beech, bark: bark.smooth };
const maple: BroadleafForm = { footM: 2.5, topM: 11, radiusM: 4.1, widest: 0.45, fullness: 2.4, lobes: 0.35, trunkM: 0.28, fork: spreading(2.1, 4), leaves: leaves.maple, bark: bark.oak };
const birch: BroadleafForm = {
  footM: 3, topM: 12, radiusM: 2.6, widest: 0.4, fullness: 1.7, lobes: 0.6, clump: 0.8, trunkM: 0.17, hang: 0.8, leaves: leaves.birch, bark: bark.birch, isBirch: true,
};

export const broadleafForms: Record<"near" | "plain", Record<string, BroadleafForm>> = {
  near: {
    tl_eiche: oak,
    tl_linde: {
      footM: 3, topM: 13, radiusM: 4.4, widest: 0.32, fullness: 1.8, lobes: 0.2, trunkM: 0.34, fork: spreading(2.5, 5),
      leaves: leaves.lime, bark: bark.lime,
    },
    tl_buche: beech,
    tl_ahorn: maple,
    tl_birke: birch,
    tl_kastanie: {
      footM: 2.7, topM: 12, radiusM: 4.7, widest: 0.4, fullness: 2.5, lobes: 0.25, trunkM: 0.36, fork: spreading(2.2, 5), leaves: leaves.beech, bark: bark.oak,
      blossoms: { material: "leaves_kerzen", colours: [0x8f9464, 0xd2c6a8, 0xefe3d0], count: 90, sizeM: [0.075, 0.145], isCandle: true },
    },
    tl_apfel: {
      footM: 1.8, topM: 5.5, radiusM: 2.9, widest: 0.4, fullness: 2.2, lobes: 0.75, trunkM: 0.2, fork: { atM: 1.5, boughs: 4, head: 0.85, crookedM: 0.13 }, lean: 0.5,
      leaves: leaves.maple, bark: bark.lime,
      blossoms: { material: "frucht", colours: [0xa81f1a, 0xd8402a, 0xe8a03c], count: 75, sizeM: [0.07, 0.07] },
    },
    tl_kirsche_bluete: {
      footM: 1.9, topM: 6, radiusM: 2.8, widest: 0.45, fullness: 2.1, lobes: 0.8, trunkM: 0.21, fork: { atM: 1.6, boughs: 5, head: 0.8, crookedM: 0.09 }, lean: 0.3,
      leaves: [0xb98a96, 0xe3b9c4, 0xf6dfe6, 0xfffafb], bark: [0x2c1f1c, 0x54403a, 0x77605a],
    },
    tl_pappel: { footM: 1.3, topM: 18, radiusM: 1.75, widest: 0.35, fullness: 1.9, lobes: 0.5, tall: 2.6, trunkM: 0.28, leaves: leaves.poplar, bark: bark.oak, hang: -0.8, cover: 1.35, sprayM: 1.105 },
    tl_weide: { footM: 4, topM: 10, radiusM: 4.6, widest: 0.3, fullness: 2.2, lobes: 0.2, trunkM: 0.4, leaves: leaves.willow, bark: bark.oak, weepsToM: 0.7 },
    tl_kopfweide: {
      footM: 2.2, topM: 5.5, radiusM: 2.6, widest: 0.5, fullness: 2.2, lobes: 0.9, trunkM: 0.2, fork: { atM: 1.7, boughs: 6, head: 1.1, crookedM: -0.12 }, lean: -0.5,
      leaves: leaves.willow, bark: bark.lime, hang: -0.3, cover: 0.9,
    },
    tl_eiche_herbst: { ...oak, leaves: autumn.oak },
    tl_buche_herbst: { ...beech, leaves: autumn.beech },
    tl_ahorn_herbst: { ...maple, leaves: autumn.maple },
    tl_birke_herbst: { ...birch, leaves: autumn.birch },
  },
  plain: {
    tree_a: { footM: 2.2, topM: 9, radiusM: 3.6, widest: 0.45, fullness: 2.3, lobes: 0.3, trunkM: 0.25, fork: spreading(1.9, 4), leaves: leaves.lime, bark: bark.oak },
    tree_c: { footM: 2, topM: 8.5, radiusM: 2.6, widest: 0.4, fullness: 2, lobes: 0.25, trunkM: 0.21, fork: spreading(1.8, 3), leaves: leaves.oak, bark: bark.oak },
    tree_autumn: { footM: 2.2, topM: 9, radiusM: 3.4, widest: 0.42, fullness: 2.2, lobes: 0.35, trunkM: 0.25, fork: spreading(1.9, 4), leaves: autumn.maple, bark: bark.oak },
    tree_birch: { ...birch, topM: 10, footM: 2.6, radiusM: 2.2 },
    tree_birch_snow: { ...birch, topM: 9, footM: 2.4, radiusM: 2, leaves: frosted, cover: 0.8 },
    tree_willow: { footM: 3.2, topM: 8, radiusM: 3.6, widest: 0.3, fullness: 2.2, trunkM: 0.32, leaves: leaves.willow, bark: bark.oak, weepsToM: 0.7 },
    tree_olive_a: { footM: 1.4, topM: 5, radiusM: 2.3, widest: 0.5, fullness: 2, lobes: 0.6, trunkM: 0.3, lean: 0.5, leaves: leaves.olive, bark: bark.smooth },
    tree_olive_b: { footM: 1.7, topM: 6, radiusM: 2.4, widest: 0.55, fullness: 2.2, lobes: 0.6, trunkM: 0.26, lean: -0.4, leaves: leaves.olive, bark: bark.smooth },
    tree_cone_autumn: {
      footM: 0.9, topM: 8, radiusM: 1.7, widest: 0.2, fullness: 1.35, lobes: 0.4, clump: 0.8, tall: 1.5, hang: -0.6,
      trunkM: 0.16, leaves: autumn.birch, bark: bark.oak,
    },
  },
};

export const cypressForms: Record<string, CypressForm> = {
  tree_cypress: { heightM: 10, radiusM: 0.95, leaves: leaves.cypress, bark: bark.oak },
};

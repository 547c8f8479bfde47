import type { BushForm } from "./bushes";

const fresh = [0x1a3013, 0x34541f, 0x567a30, 0x86a24e];
const deep = [0x142a15, 0x28491f, 0x45692d, 0x6f8c45];
const needles = [0x142a20, 0x28492f, 0x44683f, 0x6f8c58];
/** Green in the shade, and snow where light falls. */
const snowyNeedles = [0x183326, 0x3f6049, 0xbccad2, 0xf4f8fb];
const autumn = [0x5a1f12, 0xa2411e, 0xcf7430, 0xe9ae56];
const dry = [0x564a30, 0x847450, 0xaa9c70, 0xcfc398];
/** Hoar frost on bare twigs, dark only deep within. */
const frosted = [0x4a4843, 0x9aa2a8, 0xd3dde5, 0xf6fafd];

const round: BushForm = { sizeM: [1.35, 0.95, 1.25], leaves: fresh };
const rimed: BushForm = { sizeM: [1.4, 0.98, 1.3], leaves: frosted, breadth: 0.3, hang: -1.3, lobes: 0.85, cover: 0.6 };
const mountainPine: BushForm = { sizeM: [3.6, 1.8, 3.1], leaves: needles, breadth: 0.45, hang: -1.2, lobes: 0.7 };

export const bushForms: Record<"near" | "plain", Record<string, BushForm>> = {
  near: {
    tn_latsche: mountainPine,
    tn_latsche_schnee: { ...mountainPine, sizeM: [3.4, 1.6, 2.9], leaves: snowyNeedles },
    pl_bush_round_a: round,
    pl_bush_round_b: { ...round, sizeM: [1.2, 0.78, 1.1], leaves: deep },
    pl_bush_flowering: {
      ...round,
      sizeM: [1.5, 1.14, 1.4],
      blossoms: { material: "leaves_bluete", colours: [0xe49ab4, 0xf7d4de, 0xfff6f8], count: 60, sizeM: [0.06, 0.05] },
    },
    pl_bush_berry: {
      ...round,
      sizeM: [1.5, 1.13, 1.3],
      leaves: deep,
      blossoms: { material: "frucht", colours: [0xa01818, 0xd63a26], count: 55, sizeM: [0.036, 0.036] },
    },
    pl_bush_autumn: { ...round, sizeM: [1.4, 0.99, 1.3], leaves: autumn },
    pl_bush_snow: rimed,
    pl_shrub_dry: { sizeM: [1.2, 0.86, 1.1], leaves: dry, breadth: 0.5, hang: -1.6, lobes: 0.8, cover: 0.7 },
    pl_dwarf_pine: { ...mountainPine, sizeM: [1.7, 0.97, 1.5] },
    pl_heather: {
      sizeM: [1, 0.42, 0.9],
      leaves: [0x3a4424, 0x7a4f68, 0xb0669a, 0xdda0c4],
      breadth: 0.5,
      hang: -1.5,
    },
    pl_hedge_box: { sizeM: [2.4, 1.18, 0.7], leaves: deep, isCut: true },
    pl_hedge_wild: { sizeM: [3.2, 1.4, 1.2], leaves: fresh, isHedge: true },
  },
  plain: {
    bush_a: { ...round, sizeM: [2, 1.5, 1.8] },
    bush_b: { ...round, sizeM: [1.9, 1.4, 1.8], leaves: deep },
    bush_d: { ...round, sizeM: [2.3, 1.7, 2], lobes: 0.8 },
    bush_snow: { ...rimed, sizeM: [1.7, 1.2, 1.6] },
    hedge: { sizeM: [1.8, 1.3, 0.7], leaves: deep, isCut: true },
  },
};

import type { ColumnsForm } from "./cacti";
import type { JoshuaForm, RosetteForm } from "./rosettes";

const greyGreen = [0x33473a, 0x5a7862, 0x88a48a, 0xb8c9b2];
const yuccaGreen = [0x3a4428, 0x64753e, 0x94a25c, 0xc4c98e];

const yucca: RosetteForm = {
  blades: 44,
  lengthM: 1.05,
  halfM: 0.035,
  widest: 0.25,
  groove: 0.3,
  bend: 0.4,
  segments: 2,
  leaves: yuccaGreen,
  stemM: 0.6,
};

export const rosetteForms: Record<"near" | "plain", Record<string, RosetteForm>> = {
  near: {
    nb_yucca: yucca,
    nb_yucca_b: {
      ...yucca,
      blades: 34,
      lengthM: 0.85,
      stemM: 0.15,
      flower: { heightM: 2.5, colours: [0xe4dcc0, 0xfffaea] },
    },
    nb_aloe: {
      blades: 22,
      lengthM: 0.62,
      halfM: 0.06,
      widest: 0.15,
      groove: 0.5,
      bend: -0.35,
      segments: 3,
      leaves: greyGreen,
      flower: { heightM: 0.9, colours: [0xc84a22, 0xee7c38] },
    },
  },
  plain: {
    nb_sukkulente: {
      blades: 34,
      lengthM: 0.4,
      halfM: 0.085,
      widest: 0.65,
      groove: 0.25,
      bend: -0.5,
      segments: 3,
      leaves: [0x4a6a5c, 0x7fa08c, 0xb2c8b0, 0xe0b0a0],
    },
    pl_agave: {
      blades: 30,
      lengthM: 0.68,
      halfM: 0.07,
      widest: 0.35,
      groove: 0.4,
      bend: -0.25,
      segments: 3,
      leaves: greyGreen,
    },
  },
};

export const joshuaForms: Record<string, JoshuaForm> = {
  nb_josuabaum_a: { trunkM: 1.5, radiusM: 0.17, levels: 3, leafM: 0.42 },
  nb_josuabaum_b: { trunkM: 1.3, radiusM: 0.14, levels: 2, leafM: 0.4 },
  nb_josuabaum_c: { trunkM: 1.8, radiusM: 0.2, levels: 3, leafM: 0.42 },
  nb_josuabaum_d: { trunkM: 1.5, radiusM: 0.14, levels: 1, leafM: 0.42 },
};

const saguaro: ColumnsForm = {
  ribs: 8,
  flowers: 14,
  columns: [
    {
      at: [0, 0],
      heightM: 8,
      radiusM: 0.36,
      arms: [
        [2.9, 0.2, 1.15, 6.3],
        [3.6, 3.4, 1.05, 5.6],
        [4.4, 1.9, 0.95, 6.6],
      ],
    },
  ],
};

export const columnForms: Record<"near" | "plain", Record<string, ColumnsForm>> = {
  near: {
    nb_saguaro: saguaro,
    nb_kaktus_saeule: { ribs: 8, flowers: 5, columns: [{ at: [0, 0], heightM: 3, radiusM: 0.24 }] },
    nb_kaktus_arm: {
      ribs: 8,
      flowers: 6,
      columns: [
        {
          at: [0, 0],
          heightM: 3,
          radiusM: 0.22,
          arms: [
            [1.1, 0.3, 0.6, 2.2],
            [1.4, 3.3, 0.55, 2.5],
          ],
        },
      ],
    },
    nb_orgelkaktus: {
      ribs: 5,
      flowers: 0,
      columns: [
        [0, 0, 3.5],
        [0.34, 0.1, 3],
        [-0.32, 0.12, 3.2],
        [0.1, 0.36, 2.6],
        [-0.14, -0.34, 2.9],
        [0.4, -0.3, 2.2],
        [-0.5, -0.2, 2.1],
        [-0.36, 0.46, 1.8],
        [0.5, 0.42, 1.6],
      ].map(([x, z, heightM]) => ({ at: [x, z], heightM, radiusM: 0.13 })),
    },
    nb_kaktus_bluete: {
      ribs: 6,
      flowers: 24,
      columns: [
        [0, 0, 1.6],
        [0.3, 0.1, 1.2],
        [-0.27, 0.16, 1],
        [0.04, -0.3, 0.8],
      ].map(([x, z, heightM]) => ({ at: [x, z], heightM, radiusM: 0.14 })),
    },
    nb_kaktus_gruppe: {
      ribs: 6,
      flowers: 8,
      columns: [
        [0, 0, 2.2],
        [0.55, 0.2, 1.6],
        [-0.5, 0.25, 1.3],
        [0.15, -0.5, 0.9],
        [0.2, 0.6, 0.6],
      ].map(([x, z, heightM]) => ({ at: [x, z], heightM, radiusM: 0.2 })),
    },
  },
  plain: {
    cactus_a: {
      ...saguaro,
      ribs: 7,
      columns: [
        {
          at: [0, 0],
          heightM: 3.2,
          radiusM: 0.2,
          arms: [
            [1.1, 0.4, 0.55, 2.4],
            [1.5, 3.5, 0.5, 2.7],
          ],
        },
      ],
    },
    cactus_b: {
      ribs: 7,
      flowers: 8,
      columns: [
        [0, 0, 1.8],
        [0.36, 0.1, 1.3],
        [-0.3, 0.2, 1],
      ].map(([x, z, heightM]) => ({ at: [x, z], heightM, radiusM: 0.16 })),
    },
  },
};

export const barrelForms = {
  near: {
    nb_kugelkaktus: {
      balls: [
        [0, 0, 0.4, 0.8],
        [0.55, 0.2, 0.26, 0.5],
        [-0.3, 0.48, 0.2, 0.36],
      ],
      ribs: 11,
      flowers: 20,
    },
  },
  plain: { cactus_c: { balls: [[0, 0, 0.42, 0.9]], ribs: 14, flowers: 14 } },
} as const;

export const pearForms = {
  near: { nb_opuntie: { pads: 12, padM: 0.3, fruits: 20 }, nb_opuntie_b: { pads: 9, padM: 0.27, fruits: 12 } },
  plain: { cactus_d: { pads: 10, padM: 0.26, fruits: 14 } },
};

export const fernForms = {
  pl_fern_a: { fronds: 9, lengthM: 0.62, leaves: [0x1f4018, 0x3f7428, 0x74a340, 0xa9c868] },
  pl_fern_b: { fronds: 6, lengthM: 0.66, leaves: [0x2c4a1a, 0x567f2c, 0x8dac48, 0xc0cf78] },
};

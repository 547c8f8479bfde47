import { metal, paint, timber } from "../kit/building/colours";
import { lying, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { straw } from "./bales";

interface Pumpkin {
  skin: Ramp;
  ribs: number;
}

export const pumpkins: Record<string, Pumpkin> = {
  pumpkin: { skin: [0x7a3510, 0xd0701c, 0xf0a24a], ribs: 10 },
  nb_kuerbis: { skin: [0x6d4416, 0xc98a2c, 0xe8bd6c], ribs: 9 },
};

/** Ribs from the stalk to the ground, none quite like the next. */
export function pumpkin(name: string, { skin, ribs }: Pumpkin): Part[] {
  const structure = new Structure({ schale: skin, stiel: [0x39401f, 0x66703a, 0x98a060] as Ramp }, chance(name));
  const { chance: draw } = structure;
  const rings = [
    [0.1, 0],
    [0.24, 0.05],
    [0.3, 0.19],
    [0.27, 0.32],
    [0.15, 0.41],
    [0.03, 0.38],
  ] as const;
  const count = 2 * ribs;
  const out = Array.from({ length: count }, (_, i) => (i % 2 ? 0.88 : draw.between(0.97, 1.02)));
  const at = (i: number, [radius, y]: readonly [number, number]): Point => {
    const turn = (i / count) * 2 * Math.PI;
    return [Math.sin(turn) * radius * out[i % count], y, Math.cos(turn) * radius * out[i % count]];
  };
  for (let i = 0; i < count; i++) {
    const tone = draw.between(-0.06, 0.06);
    for (let row = 1; row < rings.length; row++) {
      const [low, high] = [rings[row - 1], rings[row]];
      structure.face("schale", [at(i, low), at(i + 1, low), at(i + 1, high), at(i, high)], 0.4 + 0.05 * row + tone);
    }
  }
  pole(structure, "stiel", [0, 0.37, 0], [0.05, 0.5, 0.02], 0.035, 0.022, 5, 0.5);
  return structure.parts();
}

interface Scarecrow {
  height: number;
  arms: number;
  coat: Ramp;
  hat: Ramp;
}

export const scarecrows: Record<string, Scarecrow> = {
  fa_scarecrow: { height: 2.24, arms: 1.56, coat: [0x2b3442, 0x4f6076, 0x8392a4], hat: [0x4a3a22, 0x8f7446, 0xc0a575] },
  nb_vogelscheuche: {
    height: 1.9,
    arms: 1.46,
    coat: [0x4d2018, 0x8f4232, 0xb87564],
    hat: [0x25211d, 0x4b433b, 0x7a6f63],
  },
};

/** Somebody's old coat on two poles, stuffed with straw. */
export function scarecrow(name: string, { height, arms, coat, hat }: Scarecrow): Part[] {
  const structure = new Structure(
    { stoff: coat, hut: hat, sack: [0x6b5a3c, 0xb09a6c, 0xd8c79c] as Ramp, stroh: straw, stange: timber.grey },
    chance(name),
  );
  const { chance: draw } = structure;
  const shoulder = height - 0.62;
  pole(structure, "stange", [0.02, 0, 0], [0, height - 0.4, 0], 0.04, 0.035, 5, 0.45);
  structure.within(placed({ scaled: [1, 1, 0.62] }), () => {
    const coatRings = [
      [0.34, shoulder - 0.86],
      [0.27, shoulder - 0.4],
      [0.26, shoulder - 0.1],
      [0.12, shoulder + 0.06],
      [0.06, shoulder + 0.06],
    ] as const;
    roundWall(structure, "stoff", { rings: coatRings, sides: 11, spread: 0.12 });
    roundWall(structure, "stroh", {
      rings: [
        [0.001, shoulder - 0.8],
        [0.32, shoulder - 0.85],
      ],
      sides: 11,
      shade: 0.3,
    });
  });
  for (const side of [-1, 1]) {
    structure.within(lying([side * 0.1, shoulder - 0.06, 0], side), () => {
      const end = arms / 2 - 0.1;
      roundWall(structure, "stoff", {
        rings: [
          [0.12, 0],
          [0.1, end * 0.5],
          [0.115, end - 0.14],
          [0.001, end - 0.15],
        ],
        sides: 7,
        spread: 0.12,
      });
      for (let i = 0; i < 7; i++) {
        const turn = i * 0.9;
        const [x, z] = [Math.sin(turn), Math.cos(turn)];
        pole(
          structure,
          "stroh",
          [x * 0.03, end - 0.2, z * 0.03],
          [x * 0.08 + 0.03, end - draw.between(0, 0.05), z * 0.08],
          0.012,
          0.005,
          3,
          0.6,
        );
      }
    });
  }
  turned(
    structure,
    "sack",
    [
      [0.05, 0],
      [0.13, 0.08],
      [0.14, 0.2],
      [0.08, 0.31],
    ],
    [0, shoulder + 0.07, 0],
    9,
    0.45,
  );
  for (const x of [-0.05, 0.05]) structure.box("hut", [0.03, 0.035, 0.02], [x, shoulder + 0.23, 0.13], { shade: 0.05 });
  roundWall(structure, "hut", {
    rings: [
      [0.001, height - 0.25],
      [0.25, height - 0.27],
      [0.15, height - 0.21],
      [0.12, height - 0.04],
      [0.001, height],
    ],
    sides: 11,
    shade: (row) => 0.35 + 0.08 * row,
    spread: 0.08,
  });
  return structure.parts();
}

/** Hives on a beam, each painted so that its bees find home; they fly out to the front. */
export function beehives(name: string): Part[] {
  const structure = new Structure(
    {
      beute_a: [0x8a7a3c, 0xcdb964, 0xe8dba0] as Ramp,
      beute_b: paint.blue,
      beute_c: paint.green,
      blech_deckel: metal.zinc,
      holz_balken: timber.grey,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  for (const z of [-0.22, 0.22]) structure.box("holz_balken", [2.58, 0.12, 0.1], [0, 0.12, z], { shade: 0.45 });
  for (const x of [-1.1, 0, 1.1])
    structure.box("holz_balken", [0.16, 0.12, 0.66], [x, 0, 0], { shade: 0.35, without: "-y" });
  for (const [i, material] of (["beute_a", "beute_b", "beute_a", "beute_c"] as const).entries()) {
    const x = -0.94 + i * 0.63;
    const floors = i === 2 ? 2 : 3;
    structure.within(placed({ at: [x, 0.24, 0], turned: [0, draw.between(-0.05, 0.05), 0] }), () => {
      for (let floor = 0; floor < floors; floor++) {
        const width = 0.48 + 0.008 * (floor % 2);
        structure.box(material, [width, 0.215, 0.52], [0, 0.03 + 0.215 * floor, 0], {
          shade: draw.between(0.4, 0.62),
          without: "-y+y",
        });
      }
      structure.box("holz_balken", [0.5, 0.03, 0.66], [0, 0, 0.03], { shade: 0.5 });
      structure.box("holz_balken", [0.34, 0.025, 0.01], [0, 0.035, 0.262], { shade: 0, without: "-z" });
      structure.box("blech_deckel", [0.55, 0.055, 0.6], [0, 0.03 + 0.215 * floors, 0], { shade: 0.6 });
      if (floors === 3) return;
      structure.box("holz_balken", [0.2, 0.1, 0.16], [0.04, 0.085 + 0.215 * floors, 0], { shade: 0.7 });
    });
  }
  return structure.parts();
}

/** Stakes for new vines, thrown together at the end of a row. */
export function vineStakes(name: string, isLow: boolean): Part[] {
  const structure = new Structure({ pfahl: timber.grey }, chance(name));
  const { chance: draw } = structure;
  const rows = isLow ? [4, 3, 2] : [8, 7, 5, 3];
  const radius = isLow ? 0.1 : 0.052;
  for (const [row, count] of rows.entries()) {
    for (let i = 0; i < count; i++) {
      const at: Point = [
        draw.between(-0.05, 0.05),
        radius * (1 + 1.75 * row),
        ((i - (count - 1) / 2) * 0.84) / rows[0],
      ];
      structure.within(placed({ at, turned: [0, draw.between(-0.03, 0.03), -Math.PI / 2] }), () =>
        roundWall(structure, "pfahl", {
          rings: [
            [0.001, -0.95],
            [radius, -0.95],
            [radius, 0.78],
            [0.001, 0.95],
          ],
          sides: isLow ? 4 : 5,
          shade: (ring) => (ring === 1 ? 0.45 : 0.75),
          spread: 0.14,
        }),
      );
    }
  }
  return structure.parts();
}

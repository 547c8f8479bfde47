import { metal, timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";
import { trestle } from "./tanks";

/** Pumps water for cattle. Behind eighteen blades a vane holds it into the wind. */
export function windPump(name: string): Part[] {
  const structure = new Structure<"metall_gestell" | "rotor" | "holz_brett" | "fahne_blech">(
    {
      metall_gestell: metal.rust,
      rotor: [0x54595b, 0x9aa0a1, 0xcdd1d0],
      holz_brett: timber.grey,
      fahne_blech: [0x5a1a14, 0xa04434, 0xc77564],
    },
    chance(name),
  );
  const [hubY, hubZ, radius] = [9.4, 0.62, 1.6];
  trestle(structure, "metall_gestell", { legs: 4, foot: 1.9, head: 0.16, to: 9.1, levels: 5, thick: 0.045 });
  structure.box("holz_brett", [0.95, 0.05, 0.95], [0, 7.6, 0], { shade: 0.5 });
  structure.box("metall_gestell", [0.26, 0.34, 0.7], [0, hubY - 0.17, 0.12], { shade: 0.4 });
  pole(structure, "metall_gestell", [0, 0.1, 0], [0, hubY, 0], 0.028, 0.028, 4);
  // The vane, behind the wheel.
  pole(structure, "metall_gestell", [0, hubY, 0], [0, hubY + 0.05, -1.35], 0.03, 0.025, 4);
  const vane: Point[] = [
    [0, hubY - 0.1, -0.62],
    [0, hubY - 0.42, -1.42],
    [0, hubY + 0.52, -1.42],
    [0, hubY + 0.2, -0.62],
  ];
  structure.face("fahne_blech", vane, 0.55);
  structure.face("fahne_blech", vane.map(([x, y, z]): Point => [x + 0.02, y, z]).reverse(), 0.5);
  const blades = 18;
  for (let i = 0; i < blades; i++) {
    structure.within(placed({ at: [0, hubY, hubZ], turned: [0, 0, (i / blades) * 2 * Math.PI] }), () => {
      const outline: Point[] = [
        [-0.06, 0.55, 0.03],
        [0.07, 0.55, -0.03],
        [0.2, radius, -0.1],
        [-0.17, radius, 0.1],
      ];
      structure.face("rotor", outline, i % 3 ? 0.5 : 0.62);
      structure.face("rotor", outline.map(([x, y, z]): Point => [x, y, z - 0.015]).reverse(), 0.35);
      if (i % 3 === 0) structure.box("rotor", [0.035, 0.6, 0.035], [0, 0, 0], { shade: 0.15, without: "-y+y" });
      const half = Math.PI / blades;
      for (const out of [0.62, 1.25])
        structure.box("rotor", [2 * out * Math.tan(half), 0.035, 0.03], [0, out, -0.02], {
          shade: 0.2,
          without: "-x+x",
        });
    });
  }
  structure.box("metall_gestell", [0.22, 0.22, 0.2], [0, hubY - 0.11, hubZ - 0.08], { shade: 0.3 });
  return structure.parts();
}

/** Carries wires over land. Its middle arm is the widest: the program hangs the wires at its ends. */
export function pylon(name: string): Part[] {
  const structure = new Structure<"metall_mast" | "isolator" | "beton_fundament">(
    {
      metall_mast: [0x555d61, 0x8d979b, 0xb9c1c3],
      isolator: [0x2b1a14, 0x5a3a2e, 0x85614f],
      beton_fundament: [0x716d64, 0xa9a498, 0xc9c4b8],
    },
    chance(name),
  );
  const [height, waist, peak] = [30, 15.5, 27.6];
  const root = Math.SQRT2;
  for (const [x, z] of [
    [2.25, 2.25],
    [-2.25, 2.25],
    [-2.25, -2.25],
    [2.25, -2.25],
  ])
    structure.box("beton_fundament", [0.5, 0.35, 0.5], [x, 0, z], { shade: 0.5, without: "-y" });
  trestle(structure, "metall_mast", { legs: 4, foot: 2.3 * root, head: 0.85 * root, to: waist, levels: 4, thick: 0.1 });
  trestle(structure, "metall_mast", {
    legs: 4,
    foot: 0.85 * root,
    head: 0.5 * root,
    from: waist,
    to: peak,
    levels: 6,
    thick: 0.08,
  });
  for (const [x, z] of [
    [0.5, 0.5],
    [-0.5, 0.5],
    [-0.5, -0.5],
    [0.5, -0.5],
  ])
    pole(structure, "metall_mast", [x, peak, z], [0, height, 0], 0.07, 0.05, 3);
  for (const [y, half] of [
    [17.6, 5],
    [21.4, 7.5],
    [25.2, 4.2],
  ]) {
    for (const side of [1, -1]) {
      const tip: Point = [side * half, y, 0];
      const wide = 0.5 + (0.35 * (peak - y)) / (peak - waist);
      const at = (share: number, up: number, z: number): Point => [
        side * (wide + (half - wide) * share),
        y + up * 1.05 * (1 - share),
        z * wide * (1 - share),
      ];
      for (const z of [1, -1]) {
        pole(structure, "metall_mast", at(0, 0, z), tip, 0.06, 0.05, 3);
        pole(structure, "metall_mast", at(0, 1, z), tip, 0.055, 0.05, 3);
        for (const [from, to] of [
          [0, 0.25],
          [0.25, 0.5],
          [0.5, 0.75],
        ])
          pole(structure, "metall_mast", at(from, 1, z), at(to, 0, z), 0.03, 0.03, 3);
      }
      pole(structure, "metall_mast", at(0.3, 0, 1), at(0.3, 0, -1), 0.03, 0.03, 3);
      structure.within(placed({ at: [side * 0.95 * half, y, 0] }), () => {
        insulator(structure);
      });
    }
  }
  return structure.parts();
}

/**
 * A rod of china, and a weight that keeps it upright in the wind. The program hangs the wire at the mean height of all
 * vertices at the ends of the widest arm: the weight has so many that this lies between it and the rod.
 */
function insulator(structure: Structure<"metall_mast" | "isolator" | "beton_fundament">): void {
  for (const y of [-0.38, -0.74]) pole(structure, "isolator", [0, y, 0], [0, y + 0.36, 0], 0.11, 0.05, 3);
  roundWall(structure, "metall_mast", {
    rings: [
      [0.001, -1.15],
      [0.08, -1.15],
      [0.08, -0.93],
      [0.001, -0.8],
    ],
    sides: 9,
    shade: (row) => [0, 0.1, 0.2][row],
  });
}

/** A hunter's seat at the edge of a wood, made of poles; its ladder is in front. */
export function raisedHide(name: string, isLow: boolean): Part[] {
  const structure = new Structure<"stangen" | "bretter" | "dach_teer" | "schatten">(
    {
      stangen: timber.brown,
      bretter: timber.grey,
      dach_teer: [0x1c1c1b, 0x3b3a37, 0x5c5a55],
      schatten: [0x0c0d0e, 0x1c1a17, 0x2c2924],
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [floor, half, back, sides] = [3.05, 0.72, -0.62, isLow ? 3 : 5];
  const legs: readonly (readonly [x: number, z: number])[] = [
    [1, 1],
    [-1, 1],
    [-1, -1],
    [1, -1],
  ];
  const at = (leg: number, y: number): Point => {
    const out = 1 + 0.22 * (1 - y / floor);
    return [legs[leg][0] * half * out, y, back + legs[leg][1] * 0.68 * out];
  };
  for (let leg = 0; leg < 4; leg++) {
    pole(structure, "stangen", at(leg, 0), at(leg, floor + 0.1), 0.075, 0.06, sides);
    if (!isLow || leg % 2) pole(structure, "stangen", at(leg, 0.5), at((leg + 1) % 4, floor - 0.3), 0.045, 0.045, 3);
    if (!isLow) pole(structure, "stangen", at(leg, floor - 0.3), at((leg + 1) % 4, 0.5), 0.045, 0.045, 3);
  }
  structure.box("bretter", [1.62, 0.1, 1.56], [0, floor, back], { shade: 0.4 });
  // Boards up to one's chest, then a gap to look out, and a roof that falls to the back.
  const wallTop = floor + 1.05;
  for (const [turn, wide, out] of [
    [0, 1.5, 0.72],
    [Math.PI / 2, 1.44, 0.75],
    [-Math.PI / 2, 1.44, 0.75],
    [Math.PI, 1.5, 0.72],
  ]) {
    structure.within(
      placed({ at: [Math.sin(turn) * out, 0, back + Math.cos(turn) * out], turned: [0, turn, 0] }),
      () => {
        const rows = isLow ? 1 : 5;
        const isBack = turn === Math.PI;
        const high = isBack ? floor + 2.05 : wallTop;
        for (let row = 0; row < rows; row++) {
          const [low, top] = [row, row + 1].map((edge) => floor + 0.1 + ((high - floor - 0.1) * edge) / rows);
          // From afar, boards close up: nobody sees their ends and gaps.
          const [overM, gapM] = isLow ? [0, 0] : [draw.between(-0.02, 0.08), 0.012];
          structure.box("bretter", [wide + overM, top - low - gapM, 0.03], [0, low, -0.03], {
            shade: draw.between(0.34, 0.64),
            without: "-x+x-y",
          });
        }
        if (isBack) return;
        const postM = 2.16 - (Math.abs(turn) === Math.PI / 2 ? 0.1 : 0);
        for (const x of [-wide / 2 + 0.03, wide / 2 - 0.03])
          structure.box("stangen", [0.07, postM, 0.07], [x, floor + 0.1, -0.06], { shade: 0.45, without: "-y+y" });
      },
    );
  }
  structure.box("schatten", [1.4, 0.04, 0.35], [0, floor + 0.6, back - 0.45], { shade: 0.6 });
  structure.box("dach_teer", [1.94, 0.07, 1.9], [0, floor + 2.18, back + 0.02], { turned: [-0.1, 0, 0], shade: 0.55 });
  const [top, foot]: [Point, Point] = [
    [0, floor + 0.2, back + 0.8],
    [0, 0, 1.46],
  ];
  const along = (x: number, share: number): Point => [
    x,
    foot[1] + (top[1] - foot[1]) * share,
    foot[2] + (top[2] - foot[2]) * share,
  ];
  for (const x of [-0.27, 0.27]) pole(structure, "stangen", along(x, 0), along(x, 1.18), 0.045, 0.04, sides);
  const rungs = isLow ? 5 : 10;
  for (let i = 1; i <= rungs; i++)
    pole(structure, "stangen", along(-0.33, i / (rungs + 0.5)), along(0.33, i / (rungs + 0.5)), 0.032, 0.032, 3, 0.55);
  return structure.parts();
}

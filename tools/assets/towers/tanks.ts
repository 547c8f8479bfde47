import { metal, timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

type Corner = readonly [x: number, z: number];

interface Trestle {
  legs: number;
  /** How far the legs stand from the middle, on the ground and at their top. */
  foot: number;
  head: number;
  /** Height above the ground where they begin and end. */
  from?: number;
  to: number;
  /** Rows of crossed braces. */
  levels: number;
  thick: number;
  /** Turns the ring, as a share of the way from leg to leg. */
  turn?: number;
}

/** Legs in a ring that lean together, with crossed braces between them. */
export function trestle<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { legs, foot, head, from = 0, to, levels, thick, turn = 0.5 }: Trestle,
): void {
  const around: Corner[] = Array.from({ length: legs }, (_, i) => [
    Math.sin(((i + turn) / legs) * 2 * Math.PI),
    Math.cos(((i + turn) / legs) * 2 * Math.PI),
  ]);
  const at = ([x, z]: Corner, share: number): Point => {
    const out = foot + (head - foot) * share;
    return [x * out, from + (to - from) * share, z * out];
  };
  around.forEach((leg, i) => {
    const next = around[(i + 1) % legs];
    pole(structure, material, at(leg, 0), at(leg, 1), thick, thick * 0.9, 4);
    for (let level = 0; level < levels; level++) {
      const [low, high] = [level / levels, (level + 1) / levels];
      pole(structure, material, at(leg, low), at(next, high), thick * 0.4, thick * 0.4, 3);
      pole(structure, material, at(next, low), at(leg, high), thick * 0.4, thick * 0.4, 3);
      if (level > 0) pole(structure, material, at(leg, low), at(next, low), thick * 0.55, thick * 0.55, 3);
    }
  });
}

/** A tank of staves on wooden legs, as railways and ranches left it. */
export function woodenTank(name: string): Part[] {
  const structure = new Structure<"dauben" | "balken" | "metall_reifen" | "dach_schindel">(
    {
      dauben: timber.brown,
      balken: timber.grey,
      metall_reifen: metal.rust,
      dach_schindel: [0x39342d, 0x6f675b, 0x968d7e],
    },
    chance(name),
  );
  const [radius, deck, wallTop] = [1.72, 4.2, 7.4];
  trestle(structure, "balken", { legs: 4, foot: 2.3, head: 1.75, to: deck, levels: 2, thick: 0.13 });
  for (const z of [-1, 0, 1]) structure.box("balken", [3.7, 0.22, 0.2], [0, deck - 0.02, z * 1.05], { shade: 0.42 });
  roundWall(structure, "balken", {
    rings: [
      [0.001, deck + 0.2],
      [1.95, deck + 0.2],
      [1.95, deck + 0.3],
      [radius - 0.1, deck + 0.3],
    ],
    sides: 14,
    shade: (row) => [0.15, 0.5, 0.6][row],
  });
  roundWall(structure, "dauben", {
    rings: [
      [radius, deck + 0.3],
      [radius - 0.03, (deck + wallTop) / 2],
      [radius - 0.08, wallTop],
    ],
    sides: 22,
    shade: (row) => 0.55 - 0.08 * row,
    spread: 0.13,
  });
  for (const y of [4.75, 5.15, 5.65, 6.25, 6.95])
    roundWall(structure, "metall_reifen", {
      rings: [
        [radius + 0.02, y],
        [radius + 0.02, y + 0.07],
      ],
      sides: 22,
      shade: 0.35,
    });
  roundWall(structure, "dach_schindel", {
    rings: [
      [radius - 0.1, 0],
      [1.98, -0.08],
      [1.35, 0.5],
      [0.7, 1.08],
      [0.001, 1.6],
    ],
    sides: 12,
    shade: (row) => (row === 0 ? 0.08 : 0.5),
    spread: 0.1,
    at: [0, wallTop, 0],
  });
  // A spout for whoever is thirsty, and a ladder.
  pole(structure, "metall_reifen", [0, deck + 0.6, radius - 0.05], [0, deck + 0.2, 1.96], 0.1, 0.09, 6);
  pole(structure, "metall_reifen", [0, deck + 0.2, 1.9], [0, 2.6, 1.94], 0.08, 0.1, 6);
  for (const z of [-0.2, 0.2]) pole(structure, "balken", [-1.95, 0, z], [-1.82, wallTop + 0.1, z], 0.035, 0.035, 3);
  for (let i = 1; i < 18; i++)
    structure.box("balken", [0.05, 0.05, 0.42], [-1.95 + (0.13 * i) / 18, (wallTop * i) / 18, 0], {
      shade: 0.5,
      without: "+x-z+z-y",
    });
  return structure.parts();
}

/** A town's water tower: a flattened ball of steel on six legs. */
export function steelTank(name: string): Part[] {
  const structure = new Structure<"lack_tank" | "metall_beine" | "beton_fundament" | "lack_streifen">(
    {
      lack_tank: [0x74848c, 0xb6c5ca, 0xdfe8ea],
      metall_beine: [0x5b686e, 0x96a5ab, 0xc3ced2],
      beton_fundament: [0x716d64, 0xa9a498, 0xc9c4b8],
      lack_streifen: [0x1f3f57, 0x3c6f92, 0x74a0ba],
    },
    chance(name),
  );
  const [radius, low, top] = [4.25, 16, 24.2];
  const middle = (low + top) / 2;
  trestle(structure, "metall_beine", {
    legs: 6,
    foot: 4.55,
    head: 3.75,
    to: middle - 0.8,
    levels: 4,
    thick: 0.2,
    turn: 0,
  });
  for (let i = 0; i < 6; i++) {
    structure.box(
      "beton_fundament",
      [0.9, 0.4, 0.9],
      [Math.sin((i / 3) * Math.PI) * 4.3, 0, Math.cos((i / 3) * Math.PI) * 4.3],
      { shade: 0.5, without: "-y" },
    );
  }
  roundWall(structure, "metall_beine", {
    rings: [
      [0.75, 0],
      [0.7, 14.6],
      [0.95, 16.3],
    ],
    sides: 10,
    shade: 0.5,
    isSmooth: true,
  });
  const half = (top - low) / 2;
  const arc = (from: number, to: number, steps: number) =>
    Array.from({ length: steps + 1 }, (_, i) => {
      const turn = ((from + ((to - from) * i) / steps) * Math.PI) / 2;
      return [Math.max(0.001, Math.cos(turn) * radius), middle + Math.sin(turn) * half] as const;
    });
  roundWall(structure, "lack_tank", {
    rings: arc(-1, -0.14, 4),
    sides: 18,
    shade: (row) => 0.28 + 0.06 * row,
    spread: 0.01,
    isSmooth: true,
  });
  roundWall(structure, "lack_streifen", {
    rings: arc(-0.14, 0.14, 1),
    sides: 18,
    shade: 0.5,
    spread: 0.01,
    isSmooth: true,
  });
  roundWall(structure, "lack_tank", {
    rings: arc(0.14, 1, 5),
    sides: 18,
    shade: (row) => 0.52 + 0.03 * row,
    spread: 0.01,
    isSmooth: true,
  });
  // A narrow gallery around the tank.
  roundWall(structure, "metall_beine", {
    rings: [
      [radius - 0.2, middle - 0.9],
      [4.72, middle - 0.9],
      [4.72, middle - 0.8],
      [radius - 0.2, middle - 0.8],
    ],
    sides: 18,
    shade: (row) => [0.15, 0.5, 0.6][row],
  });
  const rail = (i: number, y: number): Point => [
    Math.sin((i / 9) * Math.PI) * 4.68,
    middle - 0.8 + y,
    Math.cos((i / 9) * Math.PI) * 4.68,
  ];
  for (let i = 0; i < 18; i++) {
    pole(structure, "metall_beine", rail(i, 1), rail(i + 1, 1), 0.035, 0.035, 3);
    if (i % 2 === 0) pole(structure, "metall_beine", rail(i, 0), rail(i, 1), 0.035, 0.035, 3);
  }
  roundWall(structure, "metall_beine", {
    rings: [
      [0.5, top - 0.1],
      [0.5, top + 0.35],
      [0.001, top + 0.5],
    ],
    sides: 8,
  });
  pole(structure, "metall_beine", [0, top + 0.4, 0], [0, 25.03, 0], 0.04, 0.03, 4);
  return structure.parts();
}

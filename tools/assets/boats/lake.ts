import { metal, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, ring, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/** A bathing raft: boards on drums, anchored where the water is deep, with a ladder for those who swam there. */
export function bathingRaft(name: string, isLow: boolean): Part[] {
  const structure = new Structure<"planken" | "fass" | "metall_leiter">(
    {
      planken: [0x55493a, 0xa08e74, 0xcfbfa3],
      fass: [0x15354b, 0x2c6186, 0x6795b4],
      metall_leiter: metal.zinc,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, deck] = [1.7, 0.5];
  for (const x of [-1.15, 0, 1.15])
    turned(
      structure,
      "fass",
      [
        [0.001, -1.5],
        [0.24, -1.5],
        [0.24, 1.5],
        [0.001, 1.5],
      ],
      [x, 0.24, 0],
      isLow ? 5 : 8,
      0.4,
      [Math.PI / 2, 0, 0],
    );
  structure.box("planken", [2 * half - 0.05, 0.12, 2 * half - 0.05], [0, deck - 0.15, 0], { shade: 0.22 });
  const boards = isLow ? 4 : 14;
  for (let i = 0; i < boards; i++) {
    const wide = (2 * half) / boards;
    // Nobody sees between the boards, so only the outer ones have sides, and in the simple form none.
    const without = isLow || (i > 0 && i < boards - 1) ? "-y+x-x" : "-y";
    const gapM = isLow ? 0 : 0.02;
    structure.box("planken", [wide - gapM, 0.03, 2 * half], [-half + (i + 0.5) * wide, deck - 0.03, 0], {
      shade: draw.between(0.42, 0.64),
      without,
    });
  }
  const sides = isLow ? 3 : 5;
  for (const x of [-0.26, 0.26]) {
    const [out, middle, steps] = [0.26, half - 0.29, isLow ? 3 : 5];
    const arch = Array.from({ length: steps + 1 }, (_, i): Point => [
      x,
      1.24 + Math.sin((i / steps) * Math.PI) * out,
      middle + Math.cos((i / steps) * Math.PI) * out,
    ]);
    const bow: Point[] = [[x, 0, middle + out], ...arch, [x, deck, middle - out]];
    for (let i = 1; i < bow.length; i++) pole(structure, "metall_leiter", bow[i - 1], bow[i], 0.026, 0.026, sides, 0.5);
  }
  for (const y of [0.12, 0.36])
    pole(structure, "metall_leiter", [-0.26, y, half - 0.03], [0.26, y, half - 0.03], 0.02, 0.02, sides, 0.5);
  return structure.parts();
}

/** A life belt on its post, below a small roof. */
export function lifeBelt(name: string, isLow: boolean): Part[] {
  const structure = new Structure<"holz_pfosten" | "lack_rot" | "lack_weiss">(
    {
      holz_pfosten: timber.brown,
      lack_rot: [0x7d1d14, 0xd2452f, 0xef8067],
      lack_weiss: [0x97958e, 0xe8e5db, 0xfbf9f2],
    },
    chance(name),
  );
  structure.box("holz_pfosten", [0.11, 1.72, 0.1], [0, 0, -0.08], { shade: 0.45, without: "-y" });
  structure.box("lack_weiss", [0.66, 0.72, 0.03], [0, 0.92, -0.015], { shade: 0.5 });
  for (const side of [1, -1]) {
    structure.box("holz_pfosten", [0.47, 0.035, 0.3], [side * 0.205, 1.72, 0], {
      turned: [0, 0, -side * 0.3],
      shade: 0.55,
    });
  }
  const [parts, each] = [8, isLow ? 1 : 2];
  const round = parts * each;
  const [middle, thick] = [0.25, 0.065];
  const sides = isLow ? 3 : 6;
  for (let i = 0; i < round; i++) {
    const corner = (step: number, side: number): Point => {
      const [turn, around] = [(step / round) * 2 * Math.PI, (side / sides) * 2 * Math.PI];
      const out = middle + Math.cos(around) * thick;
      return [Math.sin(turn) * out, 1.28 + Math.cos(turn) * out, 0.065 + Math.sin(around) * thick];
    };
    const material = Math.floor(i / each) % 2 ? "lack_weiss" : "lack_rot";
    for (let side = 0; side < sides; side++) {
      const shade = 0.5 + 0.14 * Math.sin(((side + 0.5) / sides) * 2 * Math.PI);
      structure.face(
        material,
        [corner(i, side), corner(i, side + 1), corner(i + 1, side + 1), corner(i + 1, side)],
        shade,
      );
    }
  }
  if (!isLow)
    ring(structure, "lack_weiss", [0, 0.98, 0.05], 0.08, 0.014, { turned: [0, 0, 0], round: 8, sides: 3, shade: 0.3 });
  return structure.parts();
}

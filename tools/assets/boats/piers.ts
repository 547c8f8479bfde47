import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface Pier {
  width: number;
  length: number;
  /** Height of the boards. */
  deck: number;
  boardM: number;
  /** Number of pairs of posts, which stand one on each side. */
  pairs: number;
  /** How far every second post stands above the boards, to hold ropes. */
  above: number;
  radius: number;
  isBraced: boolean;
}

export const piers: Record<string, Pier> = {
  pr_jetty: { width: 2, length: 10, deck: 1.6, boardM: 0.28, pairs: 5, above: 0.3, radius: 0.09, isBraced: false },
  pier_long: { width: 4, length: 30, deck: 8, boardM: 0.6, pairs: 8, above: 0, radius: 0.19, isBraced: true },
};

/** Boards across two beams on posts, grey from rain, dark where the water reaches. */
export function pier(name: string, { width, length, deck, boardM, pairs, above, radius, isBraced }: Pier): Part[] {
  const structure = new Structure<"planken" | "pfahl">(
    { planken: [0x4b453c, 0x8e8678, 0xbcb4a4], pfahl: [0x1f1c16, 0x4a4236, 0x7d7262, 0x9a8f7e] satisfies Ramp },
    chance(name),
  );
  const { chance: draw } = structure;
  const thick = 0.06;
  const half = above > 0 ? width / 2 - 2 * radius : width / 2;
  const count = Math.round(length / boardM);
  for (let i = 0; i < count; i++) {
    const [from, to] = [-length / 2 + (i * length) / count, -length / 2 + ((i + 1) * length) / count - 0.018];
    const [left, right] = [-half + draw.between(0, 0.05), half - draw.between(0, 0.05)];
    const [shade, up] = [draw.between(0.34, 0.68), deck - (i === 0 ? 0 : draw.between(0, 0.012))];
    structure.face(
      "planken",
      [
        [left, up, to],
        [right, up, to],
        [right, up, from],
        [left, up, from],
      ],
      shade,
    );
    if (boardM < 0.4)
      for (const [x, side] of [
        [right, 1],
        [left, -1],
      ] as const) {
        const end: Point[] = [
          [x, up - thick, to],
          [x, up - thick, from],
          [x, up, from],
          [x, up, to],
        ];
        structure.face("planken", side > 0 ? end : end.reverse(), shade - 0.16);
      }
  }
  const beam = isBraced ? 0.3 : 0.16;
  // The beams below: they show as dark joints between the boards.
  structure.box("pfahl", [2 * half - 0.08, beam, length - 0.06], [0, deck - beam - 0.02, 0], { shade: 0.42 });
  for (let i = 0; i < pairs; i++) {
    const z = -length / 2 + radius + 0.05 + (i * (length - 2 * radius - 0.1)) / (pairs - 1);
    const out = above > 0 ? width / 2 - radius : half - radius - 0.15;
    for (const side of [1, -1]) {
      const isTall = above > 0 && (i + (side > 0 ? 0 : 1)) % 2 === 0;
      const top = above > 0 ? deck + (isTall ? above : 0.02) : deck - 0.1;
      const wet = isBraced ? deck - 0.9 : 0.75 * deck;
      pole(structure, "pfahl", [side * out, 0, z], [side * out, wet, z], radius, radius, isBraced ? 4 : 5, 0.1);
      pole(
        structure,
        "pfahl",
        [side * out, wet, z],
        [side * out, top, z],
        radius,
        radius * 0.94,
        isBraced ? 4 : 5,
        0.55,
      );
      if (above > 0)
        structure.face(
          "pfahl",
          Array.from({ length: 6 }, (_, corner): Point => {
            const turn = (corner * Math.PI) / 3;
            return [side * out + Math.sin(turn) * radius * 0.95, top, z + Math.cos(turn) * radius * 0.95];
          }),
          0.8,
        );
    }
    if (isBraced) {
      const [low, high] = [deck - 3.2, deck - 0.5];
      for (const way of [1, -1])
        pole(structure, "pfahl", [-way * out, low, z], [way * out, high, z], 0.08, 0.08, 3, 0.35);
    }
  }
  return structure.parts();
}

import { timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface Crate {
  size: Point;
  boards: number;
  wood: Ramp;
}

export const crates: Record<string, Crate> = {
  nb_kiste: { size: [0.8, 0.8, 0.8], boards: 5, wood: [0x4a3822, 0x9a7b52, 0xc9ab7d] },
  nb_kiste_gross: { size: [1.3, 1.1, 1.1], boards: 6, wood: timber.grey },
};

/** Boards with gaps between them, and on each side a frame with a brace. */
export function crate(name: string, { size: [width, height, depth], boards, wood }: Crate): Part[] {
  const structure = new Structure({ holz_bretter: wood, dunkel: [0x120e0a, 0x1d1712, 0x2a221a] as Ramp }, chance(name));
  const { chance: draw } = structure;
  const thick = 0.03;
  structure.box("dunkel", [width - 0.12, height - 0.08, depth - 0.12], [0, 0.04, 0], { without: "-y" });
  const panel = (wide: number, high: number) => {
    for (let i = 0; i < boards; i++) {
      const [low, top] = [i, i + 1].map((edge) => (high * edge) / boards);
      const [half, from, to] = [wide / 2, low + 0.006, top - 0.006];
      structure.face(
        "holz_bretter",
        [
          [-half, from, -thick],
          [half, from, -thick],
          [half, to, -thick],
          [-half, to, -thick],
        ],
        draw.between(0.36, 0.66),
      );
    }
    const bar = 0.09;
    for (const x of [-1, 1]) {
      structure.box("holz_bretter", [bar, high, thick], [(x * (wide - bar)) / 2, 0, -thick / 2], {
        shade: 0.55 + draw.between(-0.06, 0.06),
        without: "-z-y+y",
      });
    }
    for (const y of [0, high - bar])
      structure.box("holz_bretter", [wide - 2 * bar, bar, thick], [0, y, -thick / 2], {
        shade: 0.6 + draw.between(-0.06, 0.06),
        without: "-z-x+x",
      });
    const [inner, tall] = [wide - 2 * bar, high - 2 * bar];
    structure.within(placed({ at: [0, high / 2, -thick / 2 - 0.004], turned: [0, 0, Math.atan2(tall, inner)] }), () =>
      structure.box("holz_bretter", [Math.hypot(inner, tall) - 0.07, bar * 0.9, thick], [0, -bar * 0.45, 0], {
        shade: 0.5,
        without: "-z-x+x",
      }),
    );
  };
  for (const [turn, wide, out] of [
    [0, width, depth],
    [1, depth, width],
    [2, width, depth],
    [3, depth, width],
  ]) {
    const angle = (turn * Math.PI) / 2;
    structure.within(
      placed({ at: [(Math.sin(angle) * out) / 2, 0, (Math.cos(angle) * out) / 2], turned: [0, angle, 0] }),
      () => panel(wide, height - 0.03),
    );
  }
  for (let i = 0; i < boards; i++) {
    const z = ((i - (boards - 1) / 2) * depth) / boards;
    structure.box("holz_bretter", [width, 0.03, depth / boards - 0.014], [0, height - 0.03, z], {
      shade: draw.between(0.4, 0.62),
      without: "-y",
    });
  }
  return structure.parts();
}

/** Harvest at the end of a row of vines: crates filled to the brim, one still empty on top. */
export function grapeCrates(name: string, isLow: boolean): Part[] {
  const structure = new Structure(
    { holz_kiste: [0x58452e, 0xa58a62, 0xd0b88f] as Ramp, frucht: [0x1d1226, 0x43294f, 0x6f4d78] as Ramp },
    chance(name),
  );
  const { chance: draw } = structure;
  const [width, high, depth] = [0.6, 0.29, 0.4];
  const places = [
    [-0.33, 0, -0.22, 0.03],
    [0.33, 0, -0.2, -0.04],
    [-0.3, 0, 0.23, -0.05],
    [0.34, 0, 0.24, 0.05],
    [-0.3, 0.3, -0.18, 0.08],
    [0.31, 0.3, -0.2, -0.1],
    [-0.27, 0.6, -0.18, 0.2],
  ];
  for (const [x, y, z, turn] of places) {
    structure.within(placed({ at: [x, y, z], turned: [0, turn, 0] }), () => {
      if (isLow) {
        structure.box("holz_kiste", [width, high, depth], [0, 0, 0], { shade: 0.5, without: "-y+y" });
        structure.face(
          "frucht",
          [
            [-0.28, 0.26, 0.18],
            [0.28, 0.26, 0.18],
            [0.28, 0.26, -0.18],
            [-0.28, 0.26, -0.18],
          ],
          0.5,
        );
        return;
      }
      for (const side of [-1, 1]) {
        // Boards have no upper edges: thinner than a pixel, these would be dotted lines in the sun.
        for (const low of [0.02, 0.16])
          structure.box("holz_kiste", [width, 0.12, 0.015], [0, low, (side * depth) / 2], {
            shade: draw.between(0.4, 0.65),
            without: "-y+y-x+x",
          });
        structure.box("holz_kiste", [0.02, high, depth], [(side * width) / 2, 0, 0], {
          shade: draw.between(0.4, 0.6),
          without: "-y",
        });
      }
      // Bunches lie higher in the middle.
      const heights = Array.from({ length: 4 }, (_, i) => (i % 3 ? draw.between(0.27, 0.31) : 0.23));
      for (let i = 0; i < 3; i++) {
        const [left, right] = [i, i + 1].map((edge) => -0.28 + (0.56 * edge) / 3);
        for (const side of [1, -1]) {
          const corners: Point[] = [
            [left, 0.22, side * 0.19],
            [right, 0.22, side * 0.19],
            [right, heights[i + 1], 0],
            [left, heights[i], 0],
          ];
          structure.face("frucht", side > 0 ? corners : corners.reverse(), draw.between(0.2, 0.8));
        }
      }
    });
  }
  return structure.parts();
}

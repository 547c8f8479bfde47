import { timber } from "../kit/building/colours";
import { lofted } from "../kit/building/lofted";
import { disc, lying, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

const cut: Ramp = [0x8f6c45, 0xcba876, 0xe8d0a8];
const bark: Ramp = [0x332a22, 0x6b5a4a, 0x988774];
export const snow: Ramp = [0xb4c4d8, 0xdde7f1, 0xf6f9fc];

/**
 * The bark of lying trunks gets the photo of wood, whose grain runs level: that of bark stands upright, as trees do.
 */
type PileMaterial = "holz_borke" | "holz_schnitt" | "schnee";

interface Pile {
  length: number;
  radius: number;
  /** Trunks in each row, from the ground up. */
  rows: readonly number[];
  hasSnow?: boolean;
}

export const piles: Record<string, Pile> = {
  wood_log: { length: 3, radius: 0.275, rows: [1] },
  log_pile: { length: 2.36, radius: 0.15, rows: [4, 3, 2] },
  nb_baumstaemme: { length: 3.94, radius: 0.235, rows: [4, 3] },
  na_polter: { length: 3.9, radius: 0.28, rows: [6, 5, 4] },
  na_polter_schnee: { length: 3.9, radius: 0.28, rows: [6, 5, 4], hasSnow: true },
};

/** Trunks beside a forest road, sawn to one length; each upper one lies between two lower ones. */
export function pile(name: string, { length, radius, rows, hasSnow = false }: Pile, isLow: boolean): Part[] {
  const structure = new Structure<PileMaterial>({ holz_borke: bark, holz_schnitt: cut, schnee: snow }, chance(name));
  const { chance: draw } = structure;
  const count = rows.reduce((sum, row) => sum + row);
  const sides = isLow ? 5 : count > 12 ? 7 : count > 1 ? 9 : 14;
  for (const [row, trunks] of rows.entries()) {
    for (let i = 0; i < trunks; i++) {
      const isTop = row === rows.length - 1 || i === 0 || i === trunks - 1;
      const at: Point = [draw.between(-0.04, 0.04), radius * (1 + 1.72 * row), (i - (trunks - 1) / 2) * 2 * radius];
      const own = radius * draw.between(0.9, 1.02);
      const tone = draw.between(-0.12, 0.12);
      structure.within(lying(at), () => {
        const half = length / 2 - (count > 1 ? draw.between(0, 0.06) : 0);
        const narrow = count > 1 ? draw.pick([0.9, 1, 1.04]) : 0.86;
        const ends = [
          [own, -half],
          [own * narrow, half],
        ] as const;
        // In the simple form, inner trunks of the lowest row have no sides: from afar nobody sees them.
        if (count === 1) trunk(structure, [own, own * narrow], half);
        else if (!isLow || isTop || row > 0)
          roundWall(structure, "holz_borke", { rings: ends, sides, shade: 0.5 + tone, spread: 0.16 });
        for (const [edge, y] of ends) {
          // Bark, wood, and rings of the years: the fewer logs there are, the closer one looks.
          const years =
            count > 12
              ? []
              : count > 1
                ? [[0.3, 0.55]]
                : [
                    [0.7, 0.62],
                    [0.64, 0.85],
                    [0.4, 0.58],
                    [0.34, 0.8],
                    [0.1, 0.4],
                  ];
          const discs = isLow ? [[1, 0.75]] : [[1, 0.2], [0.87, 0.85], ...years];
          const apartM = count > 1 ? 0.015 : 0.006;
          for (const [i, [share, shade]] of discs.entries())
            disc(structure, "holz_schnitt", edge * share, y + Math.sign(y) * apartM * i, sides, shade - tone / 2);
        }
      });
      if (hasSnow && isTop) snowOn(structure, at, own, length, isLow);
    }
  }
  return structure.parts();
}

/**
 * A trunk that lies alone, seen from near: furrows run along it, it grows thinner, and two branches have left their
 * stubs.
 */
function trunk(structure: Structure<PileMaterial>, [radius, thinner]: readonly [number, number], half: number): void {
  const { chance: draw } = structure;
  const ridges = 15;
  const corner = (i: number, side: number): Point => {
    const [turn, out] = [(i / 2 / ridges) * 2 * Math.PI, (side > 0 ? thinner : radius) * (i % 2 ? 0.94 : 1)];
    return [Math.sin(turn) * out, side * half, Math.cos(turn) * out];
  };
  for (let i = 0; i < 2 * ridges; i++) {
    const own = draw.between(0.3, 0.62) - (i % 2 ? 0.1 : 0);
    structure.face("holz_borke", [corner(i, -1), corner(i + 1, -1), corner(i + 1, 1), corner(i, 1)], own);
  }
  for (const [turn, y] of [
    [0.5, -0.3],
    [2.2, 0.62],
  ]) {
    const at = (out: number): Point => [Math.sin(turn) * out, y + 0.3 * (out - radius), Math.cos(turn) * out];
    pole(structure, "holz_borke", at(0.8 * radius), at(1.24 * radius), 0.05, 0.04, 6, 0.45);
  }
}

/** Snow on a trunk: thick on top, nothing at its sides. */
function snowOn(
  structure: Structure<PileMaterial>,
  [x, y, z]: Point,
  radius: number,
  length: number,
  isLow: boolean,
): void {
  const half = length / 2 - 0.03;
  const outline = (isLow ? [-1, 0, 1] : [-1, -0.45, 0.45, 1]).map((share): readonly [number, number] => {
    const out = radius * (Math.abs(share) === 1 ? 0.98 : 1) + (Math.abs(share) === 1 ? 0 : 0.07);
    return [y + Math.cos(share) * out, z + Math.sin(share) * out];
  });
  for (let i = 1; i < outline.length; i++) {
    const [[fromY, fromZ], [toY, toZ]] = [outline[i - 1], outline[i]];
    structure.face(
      "schnee",
      [
        [x - half, toY, toZ],
        [x + half, toY, toZ],
        [x + half, fromY, fromZ],
        [x - half, fromY, fromZ],
      ],
      0.7,
    );
  }
  if (isLow) return;
  const end = (side: number) => outline.map(([up, across]): Point => [x + side * half, up, across]);
  structure.face("schnee", end(1).reverse(), 0.4);
  structure.face("schnee", end(-1), 0.4);
}

/** Snow on boards: thick in the middle, thin at its rim, which hangs over a little, and nowhere of one height. */
function snowCover<Material extends string>(
  structure: Structure<Material | "schnee">,
  length: number,
  from: number,
  height: number,
  isLow: boolean,
): void {
  const { chance: draw } = structure;
  const thick = height - from;
  /** Shares of its length, and how thick it lies there. */
  const cuts = isLow
    ? [
        [-1, 0.3],
        [-0.8, 0.95],
        [0.8, 1],
        [1, 0.3],
      ]
    : [
        [-1, 0.12],
        [-0.97, 0.55],
        [-0.86, 0.86],
        [-0.5, 1],
        [-0.1, 0.84],
        [0.3, 0.98],
        [0.65, 0.8],
        [0.88, 0.86],
        [0.97, 0.5],
        [1, 0.1],
      ];
  const outline = isLow
    ? [
        [-1, 0],
        [1, 0],
        [0.7, 1],
        [-0.7, 1],
      ]
    : [
        [-1, -0.15],
        [1, -0.15],
        [1.02, 0.3],
        [0.86, 0.78],
        [0.4, 1],
        [-0.35, 0.97],
        [-0.84, 0.8],
        [-1.02, 0.3],
      ];
  structure.within(placed({ turned: [0, Math.PI / 2, 0] }), () => {
    lofted(
      structure,
      "schnee",
      cuts.map(([along, share]) => {
        const half = 0.5 * (0.9 + 0.1 * share) + (isLow ? 0 : draw.between(-0.015, 0.02));
        return outline.map(([across, up]): Point => [
          across * half,
          from + thick * share * up,
          along * (length / 2 + 0.01),
        ]);
      }),
      0.72,
      0.02,
    );
  });
}

interface Stack {
  length: number;
  height: number;
  columns: number;
  rows: number;
  cover: "none" | "boards" | "snow";
  wood: Ramp;
}

export const stacks: Record<string, Stack> = {
  nb_holzstoss: { length: 2.6, height: 1.3, columns: 12, rows: 6, cover: "none", wood: [0x6f4f30, 0xb58a58, 0xdab98a] },
  na_brennholz: {
    length: 2.8,
    height: 1.36,
    columns: 11,
    rows: 5,
    cover: "boards",
    wood: [0x6a5a48, 0xa58f74, 0xcdbba0],
  },
  na_brennholz_schnee: {
    length: 2.8,
    height: 1.41,
    columns: 11,
    rows: 5,
    cover: "snow",
    wood: [0x6a5a48, 0xa58f74, 0xcdbba0],
  },
};

/** Firewood between posts: split logs show their ends to the road and to the back. */
export function stack(name: string, { length, height, columns, rows, cover, wood }: Stack, isLow: boolean): Part[] {
  const structure = new Structure(
    { holz_scheite: wood, holz_borke: bark, holz_brett: timber.grey, schnee: snow },
    chance(name),
  );
  const { chance: draw } = structure;
  const [across, up] = isLow ? [5, 3] : [columns, rows];
  const [foot, top, depth, inner] = [0.1, cover === "none" ? height - 0.12 : height - 0.2, 0.42, length / 2 - 0.12];
  structure.box("holz_borke", [2 * inner, top - foot, 2 * depth - 0.06], [0, foot, 0], { shade: 0.1, without: "-y" });
  for (const side of [-1, 1]) {
    structure.within(placed({ at: [side * (inner + 0.02), 0, 0], turned: [0, (side * Math.PI) / 2, 0] }), () => {
      for (let row = 0; row < up; row++) {
        const [low, high] = [row, row + 1].map((edge) => foot + ((top - foot) * edge) / up);
        structure.face(
          "holz_borke",
          [
            [-depth, low, 0],
            [depth, low, 0],
            [depth, high, 0],
            [-depth, high, 0],
          ],
          draw.between(0.35, 0.75),
        );
      }
    });
  }
  const [cellX, cellY] = [(2 * inner) / across, (top - foot) / up];
  for (const side of [1, -1]) {
    for (let row = 0; row < up; row++) {
      for (let column = 0; column < across; column++) {
        const [x, y] = [-inner + (column + 0.5) * cellX, foot + (row + 0.5) * cellY];
        const z = depth + draw.between(-0.02, 0.05);
        const corners = isLow ? 4 : draw() < 0.4 ? 3 : 5;
        const first = draw.between(0, 2 * Math.PI);
        const outline = Array.from({ length: corners }, (_, i): Point => {
          const turn = (isLow ? Math.PI / 4 : first) + (i / corners) * 2 * Math.PI;
          const reach = isLow ? 0.66 : corners === 3 ? 0.62 : 0.53;
          return [side * (x + Math.cos(turn) * reach * cellX), y + Math.sin(turn) * reach * cellY, side * z];
        });
        structure.face("holz_scheite", outline, draw.between(0.28, 0.82));
      }
    }
  }
  for (const x of [-1, 1]) {
    for (const z of isLow ? [0] : [-0.32, 0.32]) {
      const size: Point = [0.09, cover === "none" ? height : top, isLow ? 0.7 : 0.09];
      structure.box("holz_brett", size, [x * (length / 2 - 0.05), 0, z], { shade: 0.4, without: "-y" });
    }
  }
  if (!isLow)
    for (const z of [-0.3, 0.3])
      structure.box("holz_brett", [length - 0.1, foot, 0.1], [0, 0, z], { shade: 0.25, without: "-y" });
  if (cover === "none") {
    // The last row lies loose.
    for (let i = 0; i < 7; i++) {
      structure.box(
        "holz_borke",
        [0.13, 0.09, 0.8],
        [-inner + 0.2 + i * 0.34 + draw.between(-0.06, 0.06), top - 0.01, 0],
        {
          turned: [0, draw.between(-0.12, 0.12), draw.between(-0.3, 0.3)],
          shade: draw.between(0.4, 0.7),
          without: "-y",
        },
      );
    }
  } else {
    const boards = isLow ? 1 : 4;
    for (let i = 0; i < boards; i++) {
      const at: Point = [draw.between(-0.02, 0.02), top + 0.02 * (i % 2), ((i - (boards - 1) / 2) * 0.96) / boards];
      structure.box("holz_brett", [length, 0.045, 1 / boards + 0.02], at, { shade: draw.between(0.4, 0.65) });
    }
    if (cover === "snow") snowCover(structure, length, top + 0.03, height, isLow);
    else
      for (const x of [-0.8, 0.1, 0.95]) {
        structure.box("holz_borke", [0.26, 0.12, 0.2], [x, top + 0.05, draw.between(-0.2, 0.2)], {
          turned: [0, draw.between(0, 1.5), 0],
          shade: 0.75,
          without: "-y",
        });
      }
  }
  return structure.parts();
}

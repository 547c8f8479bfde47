import { metal } from "../kit/building/colours";
import { onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface Bin {
  radius: number;
  /** Height of the walls, and of the whole bin. */
  wallTop: number;
  height: number;
  roof: "cone" | "dome";
  /** Number of rings of sheet metal; between them lie hoops. */
  hoops: number;
  /** Whether a chute runs down its side, through which the feed falls. */
  hasChute?: boolean;
  colours: { wall: Ramp; roof: Ramp };
}

const galvanised: Ramp = [0x6b7174, 0xa6acad, 0xd0d4d3];
const concrete: Ramp = [0x716d64, 0xa9a498, 0xc9c4b8];

export const bins: Record<string, Bin> = {
  fa_grain_bin: {
    radius: 3.2,
    wallTop: 6.1,
    height: 8.67,
    roof: "cone",
    hoops: 7,
    colours: { wall: galvanised, roof: galvanised },
  },
  fa_silo_tower: {
    radius: 2.95,
    wallTop: 17.6,
    height: 20.53,
    roof: "dome",
    hoops: 13,
    hasChute: true,
    colours: { wall: concrete, roof: galvanised },
  },
  silo: {
    radius: 1.94,
    wallTop: 8.2,
    height: 10,
    roof: "dome",
    hoops: 10,
    colours: { wall: galvanised, roof: [0x4a5257, 0x7b868b, 0xa9b3b6] },
  },
  nb_silo_rot: {
    radius: 2.14,
    wallTop: 9.5,
    height: 12,
    roof: "cone",
    hoops: 9,
    colours: { wall: [0x4d1a14, 0x98392b, 0xbd6453], roof: galvanised },
  },
};

type BinMaterial = "blech_wand" | "blech_dach" | "beton_fundament" | "metall_leiter";

export function bin(name: string, form: Bin, isLow: boolean): Part[] {
  const structure = new Structure<BinMaterial>(
    {
      blech_wand: form.colours.wall,
      blech_dach: form.colours.roof,
      beton_fundament: concrete,
      metall_leiter: metal.zinc,
    },
    chance(name),
  );
  oneBin(structure, form, isLow);
  return structure.parts();
}

/** Rings that stand out from each other, a ladder, a door, and a roof with ribs. */
function oneBin(
  structure: Structure<BinMaterial>,
  { radius, wallTop, height, roof, hoops, hasChute = false }: Bin,
  isLow: boolean,
): void {
  const { chance: draw } = structure;
  const sides = isLow ? 8 : 18;
  roundWall(structure, "beton_fundament", {
    rings: [
      [radius + 0.04, 0],
      [radius + 0.04, 0.3],
      [radius - 0.1, 0.3],
    ],
    sides,
    shade: 0.42,
  });
  const rows = isLow ? 2 : hoops;
  for (let row = 0; row < rows; row++) {
    const [from, to] = [row, row + 1].map((edge) => 0.3 + ((wallTop - 0.3) * edge) / rows);
    const shade = 0.5 + draw.between(-0.05, 0.05) - (row === 0 ? 0.12 : row === rows - 1 ? 0.06 : 0);
    roundWall(structure, "blech_wand", {
      rings: [
        [radius - 0.05, from],
        [radius - 0.05, to],
      ],
      sides,
      shade,
      spread: 0.015,
      isSmooth: true,
    });
    if (!isLow && row > 0)
      roundWall(structure, "metall_leiter", {
        rings: [
          [radius, from - 0.05],
          [radius, from + 0.05],
        ],
        sides,
        shade: 0.4,
        spread: 0.03,
        isSmooth: true,
      });
  }
  const rise = height - wallTop - 0.45;
  const profile =
    roof === "cone"
      ? ([
          [radius - 0.1, 0],
          [radius + 0.03, -0.02],
          [radius * 0.62, rise * 0.42],
          [radius * 0.2, rise * 0.9],
          [0.3, rise],
        ] as const)
      : ([
          [radius - 0.1, 0],
          [radius + 0.03, -0.02],
          [radius * 0.9, rise * 0.4],
          [radius * 0.62, rise * 0.76],
          [radius * 0.3, rise * 0.95],
          [0.3, rise],
        ] as const);
  roundWall(structure, "blech_dach", {
    rings: profile,
    sides,
    shade: (row) => (row === 0 ? 0.1 : 0.52 + 0.03 * row),
    spread: 0.03,
    isSmooth: true,
    at: [0, wallTop, 0],
  });
  roundWall(structure, "blech_dach", {
    rings: [
      [0.32, height - 0.5],
      [0.32, height - 0.22],
      [0.42, height - 0.2],
      [0.001, height],
    ],
    sides: isLow ? 5 : 9,
    shade: 0.45,
  });
  if (isLow) return;
  doorAndLadder(structure, radius, wallTop, Math.min(18, Math.round(wallTop / 0.45)));
  if (!hasChute) return;
  structure.within(onRound(Math.PI, radius - 0.05, 0), () => {
    const stepM = (wallTop - 2.4) / 8;
    for (let i = 0; i < 8; i++)
      structure.box("blech_dach", [0.85, stepM, 0.5], [0, 2.4 + ((wallTop - 2.4) * i) / 8, 0.2], {
        shade: draw.between(0.4, 0.58),
        without: "-z",
      });
  });
}

function doorAndLadder(structure: Structure<BinMaterial>, radius: number, wallTop: number, rungs: number): void {
  structure.within(onRound(0.95, radius - 0.02, 0), () => {
    for (const x of [-0.2, 0.2])
      pole(structure, "metall_leiter", [x, 0.5, 0.12], [x, wallTop + 0.5, 0.12], 0.022, 0.022, 3, 0.3);
    for (let i = 1; i <= rungs; i++)
      structure.box("metall_leiter", [0.4, 0.035, 0.03], [0, 0.5 + ((wallTop - 0.3) * i) / rungs, 0.12], {
        shade: 0.35,
        without: "-z-x+x-y",
      });
  });
  structure.within(onRound(0, radius - 0.04, 0.35), () => {
    structure.box("metall_leiter", [0.95, 1.7, 0.09], [0, 0, 0], { shade: 0.3, without: "-z" });
    structure.box("blech_dach", [0.78, 1.5, 0.05], [0, 0.1, 0.07], { shade: 0.62, without: "-z" });
  });
}

/** Three bins in a row, and the lift that fills them through pipes. */
export function grainStore(name: string): Part[] {
  const structure = new Structure<BinMaterial>(
    { blech_wand: galvanised, blech_dach: galvanised, beton_fundament: concrete, metall_leiter: metal.zinc },
    chance(name),
  );
  const [liftX, liftZ, top] = [-3.6, 3.4, 16.85];
  const stores = [
    [-7.5, 3.45, 8.4, 11],
    [0.2, 3.45, 8.4, 11],
    [7.9, 3.05, 6.2, 8.5],
  ] as const;
  for (const [x, radius, wallTop, height] of stores) {
    structure.within(placed({ at: [x, 0, -0.95] }), () => {
      const sides = 14;
      roundWall(structure, "beton_fundament", {
        rings: [
          [radius + 0.05, 0],
          [radius + 0.05, 0.3],
          [radius - 0.1, 0.3],
        ],
        sides,
        shade: 0.42,
      });
      // Corrugated walls without a gap: light would fall through it.
      const rows = 7;
      const waves = Array.from(
        { length: rows + 1 },
        (_, edge) => [radius - (edge % 2 ? 0 : 0.05), 0.3 + ((wallTop - 0.3) * edge) / rows] as const,
      );
      roundWall(structure, "blech_wand", {
        rings: waves,
        sides,
        shade: (row) => (row === 0 ? 0.4 : 0.49) + 0.04 * (row % 2),
        spread: 0.015,
        isSmooth: true,
      });
      doorAndLadder(structure, radius, wallTop, 8);
      roundWall(structure, "blech_dach", {
        rings: [
          [radius - 0.1, 0],
          [radius + 0.06, -0.02],
          [radius * 0.55, (height - wallTop) * 0.5],
          [0.25, height - wallTop],
        ],
        sides,
        shade: (row) => (row === 0 ? 0.1 : 0.56),
        spread: 0.03,
        isSmooth: true,
        at: [0, wallTop, 0],
      });
    });
    // From the lift's head, a pipe falls to each roof.
    pole(structure, "metall_leiter", [liftX, top - 1.5, liftZ], [x, height - 0.05, -0.95], 0.13, 0.13, 5);
  }
  const corners = [
    [0.55, 0.55],
    [-0.55, 0.55],
    [-0.55, -0.55],
    [0.55, -0.55],
  ];
  const levels = 7;
  for (const [i, [x, z]] of corners.entries()) {
    pole(structure, "metall_leiter", [liftX + x, 0, liftZ + z], [liftX + x, top - 1.2, liftZ + z], 0.05, 0.05, 3);
    const [nextX, nextZ] = corners[(i + 1) % 4];
    for (let level = 0; level < levels; level++) {
      const [low, high] = [level, level + 1].map((edge) => (edge * (top - 1.6)) / levels);
      // The braces of a side lean to and fro.
      const ends: [Point, Point] =
        level % 2
          ? [
              [liftX + x, low, liftZ + z],
              [liftX + nextX, high, liftZ + nextZ],
            ]
          : [
              [liftX + nextX, low, liftZ + nextZ],
              [liftX + x, high, liftZ + z],
            ];
      pole(structure, "metall_leiter", ...ends, 0.025, 0.025, 3);
    }
  }
  for (const x of [-0.16, 0.16])
    structure.box("blech_wand", [0.24, top - 0.8, 0.3], [liftX + x, 0, liftZ], { shade: 0.5 });
  structure.box("blech_dach", [1.05, 0.85, 0.75], [liftX, top - 0.85, liftZ], { shade: 0.56 });
  structure.box("blech_wand", [1.9, 1.1, 1.9], [liftX, 0, liftZ], { shade: 0.42, without: "-y" });
  return structure.parts();
}

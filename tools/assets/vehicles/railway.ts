import { metal, timber } from "../kit/building/colours";
import { lofted, section } from "../kit/building/lofted";
import { disc, lying, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { spokedWheel } from "./wheels";

type RailMaterial =
  | "metall_kessel"
  | "metall_rost"
  | "metall_rad"
  | "holz_wand"
  | "messing"
  | "kohle"
  | "dach_teer"
  | "lampe";

const black: Ramp = [0x101214, 0x2b2f31, 0x5b5f5e];
const yard = (name: string, wood: Ramp) =>
  new Structure<RailMaterial>(
    {
      metall_kessel: black,
      metall_rost: metal.rust,
      metall_rad: [0x3a1612, 0x74302a, 0x9c584e],
      holz_wand: wood,
      messing: [0x5e4517, 0xb08a3c, 0xe2c57c],
      kohle: [0x08090a, 0x1b1c1e, 0x4a4c50],
      dach_teer: [0x25231f, 0x4b4843, 0x77736b],
      lampe: [0x8f8a78, 0xd8d2bc, 0xfff8e0],
    },
    chance(name),
  );

type Wheels = readonly (readonly [z: number, radius: number])[];

/** Wheels for the distance: round discs before a dark strip, where spokes and axles can't be told apart. */
function farRunning(
  structure: Structure<RailMaterial>,
  wheels: Wheels,
  strips: readonly (readonly [from: number, to: number])[],
): void {
  for (const [z, radius] of wheels) {
    for (const side of [-1, 1])
      structure.within(lying([side * 0.74, radius, z], side), () => {
        disc(structure, "metall_rad", radius, 0.06, 8, 0.3);
      });
  }
  for (const [from, to] of strips)
    structure.box("metall_kessel", [1.5, 0.76, to - from], [0, 0.2, (from + to) / 2], { shade: 0.14, without: "+y" });
}

/** Wheels for close by: large ones have spokes, small ones don't. */
function running(structure: Structure<RailMaterial>, wheels: Wheels): void {
  for (const [z, radius] of wheels) {
    for (const side of [-1, 1]) {
      spokedWheel(structure, [side * 0.74, radius, z], {
        wood: "metall_rad",
        iron: "metall_rost",
        radius,
        width: 0.13,
        side,
        isLow: radius < 0.5,
        sides: 12,
        spokes: 8,
      });
    }
  }
}

/** An old engine from the mines, with a tall funnel in front, a cowcatcher, and rust. */
export function engine(name: string, isLow: boolean): Part[] {
  const structure = yard(name, [0x3a1a12, 0x7c3a28, 0xa8705c]);
  const sides = isLow ? 7 : 14;
  const wheels = [
    [-2.2, 0.72],
    [-0.6, 0.72],
    [1, 0.72],
    [2.5, 0.4],
    [3.4, 0.4],
  ] as const;
  if (isLow) farRunning(structure, wheels, [[-2.8, 3.7]]);
  else running(structure, wheels);
  structure.box("metall_kessel", [1.1, 0.34, 8], [0, 0.95, -0.3], { shade: 0.35 });
  structure.within(placed({ at: [0, 2.12, -1.6], turned: [Math.PI / 2, 0, 0] }), () => {
    const rings = isLow
      ? ([
          [0.8, 0],
          [0.8, 5.3],
          [0.001, 5.34],
        ] as const)
      : ([
          [0.82, 0],
          [0.8, 1.7],
          [0.8, 3.6],
          [0.84, 3.62],
          [0.84, 5.2],
          [0.7, 5.3],
          [0.001, 5.34],
        ] as const);
    roundWall(structure, "metall_kessel", { rings, sides, shade: (row) => 0.45 + 0.07 * (row % 2), spread: 0.05 });
    if (!isLow)
      for (const y of [0.5, 1.7, 2.8])
        roundWall(structure, "messing", {
          rings: [
            [0.825, y],
            [0.825, y + 0.07],
          ],
          sides,
          shade: 0.45,
        });
  });
  const funnel = isLow
    ? ([
        [0.2, 2.8],
        [0.48, 3.85],
        [0.3, 4.2],
        [0.001, 4.15],
      ] as const)
    : ([
        [0.26, 2.8],
        [0.2, 3],
        [0.2, 3.3],
        [0.5, 3.82],
        [0.5, 3.9],
        [0.3, 4.2],
        [0.2, 4.2],
        [0.001, 4],
      ] as const);
  roundWall(structure, "metall_kessel", {
    rings: funnel,
    sides: isLow ? 6 : 11,
    shade: (row) => 0.35 + 0.05 * row,
    at: [0, 0, 2.9],
  });
  const dome = [
    [0.34, 2.75],
    [0.34, 3.15],
    [0.2, 3.36],
    [0.001, 3.4],
  ] as const;
  for (const z of [0.1, 1.5])
    roundWall(structure, "messing", {
      rings: isLow ? [dome[0], dome[1], dome[3]] : dome,
      sides: isLow ? 4 : 9,
      at: [0, 0, z],
    });
  cabin(structure, isLow);
  // Slanting bars push cattle aside.
  const nose = [section(3.8, 1.1, 0.12, 0.95), section(4.46, 0.12, 0.1, 0.4)];
  lofted(structure, "metall_rost", nose, 0.45, 0.12);
  structure.box("metall_rost", [2.3, 0.2, 0.2], [0, 0.95, 3.72], { shade: 0.5, without: isLow ? "-y-z" : "" });
  if (isLow) return structure.parts();
  // The lamp: a drum of brass with a pale pane.
  structure.within(placed({ at: [0, 3.1, 3.38], turned: [Math.PI / 2, 0, 0] }), () => {
    roundWall(structure, "metall_kessel", {
      rings: [
        [0.17, 0],
        [0.19, 0.28],
      ],
      sides: 9,
      shade: 0.5,
    });
    disc(structure, "metall_kessel", 0.17, -0.001, 9, 0.4);
    disc(structure, "messing", 0.19, 0.28, 9, 0.6);
    disc(structure, "lampe", 0.15, 0.29, 9, 0.8);
  });
  for (const side of [-1, 1]) {
    pole(structure, "metall_rost", [side * 0.88, 0.62, -2.3], [side * 0.88, 0.62, 1.2], 0.05, 0.05, 4, 0.55);
    structure.box("metall_kessel", [0.36, 0.4, 0.8], [side * 0.92, 0.75, 2.2], { shade: 0.5 });
    pole(structure, "messing", [side * 0.86, 2.5, -1.6], [side * 0.86, 2.5, 3.4], 0.022, 0.022, 3, 0.5);
    structure.box("metall_rost", [0.5, 0.06, 5], [side * 0.98, 1.36, 0.9], { shade: 0.45 });
  }
  return structure.parts();
}

function cabin(structure: Structure<RailMaterial>, isLow: boolean): void {
  const [back, front, half, low, high] = [-4.1, -1.6, 1.2, 1.2, 3.5];
  const middle = (back + front) / 2;
  structure.box("holz_wand", [2 * half, high - low, front - back], [0, low, middle], { shade: 0.5 });
  const roofline = [
    [-1.38, high - 0.05],
    [1.38, high - 0.05],
    [1.38, high + 0.03],
    [0.6, high + 0.28],
    [-0.6, high + 0.28],
    [-1.38, high + 0.03],
  ];
  lofted(
    structure,
    "dach_teer",
    [back - 0.36, front + 0.3].map((z) => roofline.map(([x, y]): Point => [x, y, z])),
    0.5,
  );
  for (const side of [-1, 1]) {
    for (const z of [-0.55, 0.55]) {
      if (isLow) {
        structure.face(
          "kohle",
          [
            [0.4, 2.3],
            [-0.4, 2.3],
            [-0.4, 3.2],
            [0.4, 3.2],
          ].map(([across, y]): Point => [side * (half + 0.02), y, middle + z + side * across]),
          0.35,
        );
        continue;
      }
      structure.box("messing", [0.03, 0.98, 0.86], [side * half, 2.26, middle + z], { shade: 0.35 });
      structure.box("kohle", [0.03, 0.84, 0.72], [side * (half + 0.012), 2.33, middle + z], { shade: 0.35 });
    }
  }
}

interface Wagon {
  length: number;
  height: number;
  wood: Ramp;
  isTender?: boolean;
}

export const wagons: Record<string, Wagon> = {
  nb_kohlewagen: { length: 5.4, height: 3, wood: [0x241d18, 0x4f433a, 0x7d7064], isTender: true },
  nb_wagen: { length: 8, height: 3.4, wood: [0x4a2018, 0x8c4a38, 0xb98674] },
};

/** Two axles in a frame of iron, with a bright tread, a dished wheel and a box of grease at each end. */
function bogieAt(structure: Structure<RailMaterial>, z: number): void {
  const radius = 0.44;
  for (const side of [-1, 1]) {
    for (const axle of [z - 0.55, z + 0.55]) {
      structure.within(lying([side * 0.74, radius, axle], side), () => {
        const rings = [
          [0.001, -0.05],
          [radius + 0.03, -0.07],
          [radius + 0.03, -0.04],
          [radius, -0.03],
          [radius, 0.06],
          [radius - 0.08, 0.06],
          [0.15, 0],
          [0.001, 0.05],
        ] as const;
        roundWall(structure, "metall_rad", {
          rings,
          sides: 12,
          shade: (row) => [0.1, 0.35, 0.5, 0.5, 0.85, 0.35, 0.6][row],
          spread: 0.04,
        });
      });
      structure.box("metall_rost", [0.16, 0.24, 0.26], [side * 0.94, radius - 0.12, axle], { shade: 0.55 });
    }
    structure.box("metall_rost", [0.08, 0.16, 1.6], [side * 0.9, radius + 0.1, z], { shade: 0.4 });
    structure.box("metall_rost", [0.14, 0.34, 0.36], [side * 0.9, radius - 0.1, z], { shade: 0.3 });
  }
}

/** A wagon of upright boards that the sun has bleached, each in its own way. */
export function wagon(name: string, { length, height, wood, isTender = false }: Wagon, isLow: boolean): Part[] {
  const structure = yard(name, wood);
  const { chance: draw } = structure;
  const [half, floor, end] = [1.2, 1.08, length / 2 - 0.25];
  const top = isTender ? 2.45 : height - 0.42;
  const bogie = length / 2 - 1.25;
  if (isLow) {
    const wheels = [-1, 1].flatMap((side) => [-0.55, 0.55].map((axle) => [side * bogie + axle, 0.44] as const));
    farRunning(
      structure,
      wheels,
      [-bogie, bogie].map((z) => [z - 0.8, z + 0.8] as const),
    );
  } else for (const z of [-bogie, bogie]) bogieAt(structure, z);
  structure.box("metall_rost", [2.2, 0.24, 2 * end], [0, floor - 0.24, 0], { shade: 0.35 });
  for (const z of [-1, 1])
    structure.box("metall_rost", [0.24, 0.2, 0.3], [0, floor - 0.3, z * (length / 2 - 0.15)], { shade: 0.5 });
  for (const [turn, wide, out] of [
    [0, 2 * half, end],
    [1, 2 * end, half],
    [2, 2 * half, end],
    [3, 2 * end, half],
  ]) {
    const angle = (turn * Math.PI) / 2;
    structure.within(placed({ at: [Math.sin(angle) * out, 0, Math.cos(angle) * out], turned: [0, angle, 0] }), () => {
      const boards = isLow ? 2 : Math.round(wide / 0.28);
      for (let i = 0; i < boards; i++) {
        const [from, to] = [i, i + 1].map((edge) => -wide / 2 + (wide * edge) / boards);
        structure.face(
          "holz_wand",
          [
            [from, floor, 0],
            [to, floor, 0],
            [to, top, 0],
            [from, top, 0],
          ],
          draw.between(0.32, 0.68),
        );
      }
      if (isLow) return;
      for (const x of [-1, 1])
        structure.box("metall_rost", [0.1, top - floor, 0.05], [x * (wide / 2 - 0.05), floor, 0.02], { shade: 0.45 });
      structure.box("metall_rost", [wide, 0.1, 0.05], [0, top - 0.1, 0.025], { shade: 0.5 });
      if (isTender || turn % 2 === 0) return;
      // A door that slides.
      structure.box("holz_wand", [1.8, top - floor - 0.2, 0.07], [0, floor + 0.05, 0.04], { shade: 0.3 });
      for (const y of [0.25, 1.05])
        structure.box("metall_rost", [1.8, 0.08, 0.03], [0, floor + y, 0.09], { shade: 0.5 });
    });
  }
  if (isTender) {
    const cuts = isLow ? 3 : 8;
    lofted(
      structure,
      "kohle",
      Array.from({ length: cuts }, (_, i) => {
        const z = -end + 0.06 + ((2 * end - 0.12) * i) / (cuts - 1);
        const high =
          top -
          0.1 +
          (height - top + 0.1) *
            Math.sin(Math.PI * (0.1 + (0.8 * i) / (cuts - 1))) ** 0.6 *
            (i === Math.floor(cuts / 2) ? 1 : draw.between(0.9, 1));
        return [
          [-1.14, top - 0.3],
          [1.14, top - 0.3],
          [1.14, top - 0.1],
          [0.6, high - draw.between(0.05, 0.16)],
          [0.1, high],
          [-0.55, high - draw.between(0.03, 0.16)],
          [-1.14, top - 0.1],
        ].map(([x, y]): Point => [x, y, z]);
      }),
      0.5,
      0.25,
    );
    return structure.parts();
  }
  const roofline = [
    [-1.3, top - 0.04],
    [1.3, top - 0.04],
    [1.3, top + 0.04],
    [0.7, height - 0.1],
    [0, height],
    [-0.7, height - 0.1],
    [-1.3, top + 0.04],
  ];
  lofted(
    structure,
    "dach_teer",
    [-end - 0.12, end + 0.12].map((z) => roofline.map(([x, y]): Point => [x, y, z])),
    0.5,
    0.06,
  );
  return structure.parts();
}

/** Rails on broken stone above a bank of sand that runs out into the desert, some sleepers askew. */
export function track(name: string): Part[] {
  const structure = new Structure(
    {
      stone_ballast: [0x523f38, 0x776053, 0x91796c],
      stone_sand: [0x644735, 0x84614a, 0x9c7a63],
      holz_schwelle: timber.grey,
      metall_schiene: metal.rust,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, top, parts] = [13, 1.52, 13];
  // Half of the bank's cross-section: the sand's foot and shoulder, then the stones between which the sleepers lie.
  const slope = [
    [2.5, 0],
    [2.16, 0.26],
    [1.86, 0.92],
    [1.4, top + 0.07],
  ] as const;
  const profile = [...slope, ...slope.map(([z, y]) => [-z, y] as const).reverse()];
  const edges = Array.from({ length: parts + 1 }, (_, i) =>
    profile.map(([z, y], row): Point => [
      -half + (2 * half * i) / parts,
      y + (y === 0.92 ? draw.between(-0.14, 0.14) : 0),
      z + (row % 7 ? draw.between(-0.08, 0.08) : 0),
    ]),
  );
  for (let i = 0; i < parts; i++) {
    const [near, far] = [edges[i], edges[i + 1]];
    for (let row = 1; row < profile.length; row++) {
      const material = row < 3 || row > 5 ? "stone_sand" : "stone_ballast";
      structure.face(material, [near[row - 1], far[row - 1], far[row], near[row]], draw.between(0.47, 0.53));
    }
  }
  for (const [end, side] of [
    [edges[0], -1],
    [edges[parts], 1],
  ] as const)
    structure.face("stone_ballast", side > 0 ? end.toReversed() : end, 0.45);
  const sleepers = 38;
  for (let i = 0; i < sleepers; i++) {
    structure.box("holz_schwelle", [0.24, 0.15, 2.5], [-half + ((i + 0.5) * 2 * half) / sleepers, top - 0.01, 0], {
      turned: [0, draw.between(-0.04, 0.04), 0],
      shade: draw.between(0.3, 0.65),
      without: "-y",
    });
  }
  for (const side of [-1, 1]) {
    structure.box("metall_schiene", [2 * half, 0.12, 0.05], [0, top + 0.13, side * 0.74], {
      shade: 0.35,
      without: "-y",
    });
    structure.box("metall_schiene", [2 * half, 0.05, 0.09], [0, top + 0.25, side * 0.74], {
      shade: 0.7,
      without: "-y",
    });
  }
  return structure.parts();
}

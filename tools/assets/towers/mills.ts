import { common, paint, stone, timber } from "../kit/building/colours";
import { windowIn } from "../kit/building/openings";
import { onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { millSails } from "./sails";

/** Colours of the sails: spars and lattice at the dark end, cloth at the light one. */
const rotor: Ramp = [0x2b221a, 0x6d5a44, 0xa8977c, 0xe3dac4];

/** A mill of boards that turns on one post. By the stair behind it, somebody pushes it into the wind. */
export function postMill(name: string): Part[] {
  const structure = new Structure<
    "bretter" | "dach_schindel" | "balken" | "stein_sockel" | "rotor" | keyof typeof common
  >(
    {
      bretter: timber.brown,
      dach_schindel: [0x39342d, 0x6f675b, 0x968d7e],
      balken: timber.dark,
      stein_sockel: stone.grey,
      rotor,
      ...common,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [width, length, foot, wallTop, ridge] = [3.1, 3.9, 2.5, 7.2, 9.5];
  for (const [x, z] of [
    [1.75, 0],
    [-1.75, 0],
    [0, 1.75],
    [0, -1.75],
  ]) {
    structure.box("stein_sockel", [0.8, 0.55, 0.8], [x, 0, z], {
      turned: [0, draw.between(-0.1, 0.1), 0],
      shade: draw.between(0.4, 0.6),
      without: "-y",
    });
  }
  structure.box("balken", [4.1, 0.32, 0.32], [0, 0.55, 0], { shade: 0.45 });
  structure.box("balken", [0.32, 0.32, 4.1], [0, 0.6, 0], { shade: 0.5 });
  pole(structure, "balken", [0, 0.8, 0], [0, foot + 0.3, 0], 0.36, 0.32, 8, 0.4);
  for (const [x, z] of [
    [1.7, 0],
    [-1.7, 0],
    [0, 1.7],
    [0, -1.7],
  ])
    pole(structure, "balken", [x, 0.8, z], [0.16 * x, foot, 0.16 * z], 0.14, 0.13, 4, 0.42);
  structure.box("balken", [width + 0.1, 0.3, length + 0.1], [0, foot - 0.1, 0], { shade: 0.3 });
  // The roof is bent like a boat, and the gables follow it.
  const arch = Array.from({ length: 7 }, (_, i): [number, number] => {
    const share = i / 3 - 1;
    return [share * (width / 2 + 0.16), wallTop + (ridge - wallTop) * (1 - Math.abs(share) ** 1.7)];
  });
  const topAt = (x: number) =>
    wallTop + (ridge - wallTop) * (1 - Math.min(1, Math.abs(x) / (width / 2 + 0.16)) ** 1.7) - 0.06;
  const sideTop = topAt(width / 2) + 0.05;
  const walls = [
    [0, width, length / 2, true],
    [Math.PI, width, length / 2, true],
    [Math.PI / 2, length, width / 2, false],
    [-Math.PI / 2, length, width / 2, false],
  ] as const;
  for (const [turn, wide, out, isGable] of walls) {
    structure.within(placed({ at: [Math.sin(turn) * out, 0, Math.cos(turn) * out], turned: [0, turn, 0] }), () => {
      const boards = isGable ? 12 : 14;
      for (let i = 0; i < boards; i++) {
        const [from, to] = [i, i + 1].map((edge) => -wide / 2 + (wide * edge) / boards);
        const shade = draw.between(0.34, 0.7);
        const [left, right] = isGable ? [topAt(from), topAt(to)] : [sideTop, sideTop];
        structure.face(
          "bretter",
          [
            [from, foot, 0],
            [to, foot, 0],
            [to, wallTop - 0.4, 0],
            [from, wallTop - 0.4, 0],
          ],
          shade,
        );
        structure.face(
          "bretter",
          [
            [from, wallTop - 0.4, 0],
            [to, wallTop - 0.4, 0],
            [to, right, 0],
            [from, left, 0],
          ],
          shade - (isGable ? 0 : 0.16),
        );
      }
      for (const x of [-wide / 2 + 0.06, wide / 2 - 0.06])
        structure.box("balken", [0.16, wallTop - foot, 0.05], [x, foot, 0.01], { shade: 0.5, without: "-z-y+y" });
      if (!isGable)
        windowIn(
          structure,
          { x: 0.5, y: 4.7, width: 0.6, height: 0.75 },
          { wall: "balken", frame: "fenster_rahmen", glass: "fenster_glas", depth: -0.03 },
        );
    });
  }
  const [front, back] = [length / 2 + 0.3, -length / 2 - 0.25];
  for (let i = 1; i < arch.length; i++) {
    const [[fromX, fromY], [toX, toY]] = [arch[i - 1], arch[i]];
    for (let part = 0; part < 5; part++) {
      const [near, far] = [part, part + 1].map((edge) => back + ((front - back) * edge) / 5);
      structure.face(
        "dach_schindel",
        [
          [fromX, fromY, far],
          [toX, toY, far],
          [toX, toY, near],
          [fromX, fromY, near],
        ],
        draw.between(0.4, 0.64),
      );
    }
    for (const [z, way] of [
      [front, 1],
      [back, -1],
    ]) {
      const board: Point[] = [
        [fromX, fromY - 0.2, z],
        [toX, toY - 0.2, z],
        [toX, toY, z],
        [fromX, fromY, z],
      ];
      structure.face("balken", way > 0 ? board : board.reverse(), 0.55);
    }
    structure.face(
      "balken",
      [
        [fromX, fromY - 0.05, back],
        [toX, toY - 0.05, back],
        [toX, toY - 0.05, front],
        [fromX, fromY - 0.05, front],
      ],
      0.1,
    );
  }
  // The door, and the stair that hangs on the body.
  structure.within(placed({ at: [0, 0, -length / 2], turned: [0, Math.PI, 0] }), () => {
    structure.box("balken", [1.15, 2.05, 0.05], [0, foot + 0.1, 0], { shade: 0.3, without: "-z" });
    for (let i = 0; i < 4; i++)
      structure.box("bretter", [0.215, 1.86, 0.03], [-0.33 + i * 0.22, foot + 0.12, 0.06], {
        shade: draw.between(0.6, 0.85),
        without: "-z",
      });
    for (const side of [1, -1])
      pole(structure, "balken", [side * 0.5, 0, 1.62], [side * 0.5, foot + 0.1, 0], 0.07, 0.07, 4);
    for (let i = 0; i < 8; i++)
      structure.box("bretter", [0.95, 0.05, 0.26], [0, 0.22 + i * 0.29, 1.48 - i * 0.185], {
        shade: draw.between(0.5, 0.66),
      });
  });
  const hub: Point = [0, 8.28, length / 2 + 0.62];
  pole(structure, "balken", [0, 8.2, length / 2 - 0.3], hub, 0.2, 0.18, 7, 0.4);
  millSails(structure, "rotor", { hub, radius: 4.72, width: 1.05, bars: 9 });
  return structure.parts();
}

/** A tall mill of brick, whose cap turns; the miller reaches the sails from a gallery. */
export function towerMill(name: string): Part[] {
  const structure = new Structure<
    | "ziegel_turm"
    | "putz_kalk"
    | "dach_schindel"
    | "balken"
    | "rotor"
    | "laden_holz"
    | "fenster_rahmen"
    | "fenster_glas"
  >(
    {
      ziegel_turm: [0x40241a, 0x86543f, 0xb27d62],
      putz_kalk: stone.sand,
      dach_schindel: [0x2c2a27, 0x5d5850, 0x87806f],
      balken: timber.grey,
      rotor,
      laden_holz: paint.green,
      fenster_rahmen: common.fenster_rahmen,
      fenster_glas: common.fenster_glas,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [sides, gallery, wallTop, hubY] = [12, 5.4, 13.4, 15];
  const radiusAt = (y: number) => 4.3 - 1.7 * (y / wallTop) ** 0.85;
  const levels = [0, 0.5, 2.6, 4.6, gallery, 7.6, 10, 12.7, wallTop];
  // Darker where rain splashes, below the gallery and below the cap.
  const brickShades = [0.3, 0.52, 0.52, 0.32, 0.52, 0.52, 0.52, 0.3];
  roundWall(structure, "ziegel_turm", {
    rings: levels.map((y) => [radiusAt(y), y]),
    sides,
    shade: (row) => brickShades[row],
    spread: 0.06,
  });
  const opening = (turn: number, y: number, build: () => void) => {
    structure.within(onRound(turn, radiusAt(y) * Math.cos(Math.PI / sides) - 0.04, y, 0.125), build);
  };
  const facing = (i: number) => ((i + 0.5) / sides) * 2 * Math.PI;
  const windowed = { wall: "putz_kalk", frame: "fenster_rahmen", glass: "fenster_glas", depth: -0.1 } as const;
  for (const [side, y] of [
    [2, 2.2],
    [9, 2.2],
    [1, 7],
    [10, 7],
    [3, 9.6],
    [8, 9.6],
    [6, 8],
  ]) {
    opening(facing(side), y, () => {
      windowIn(structure, { x: 0, y: 0, width: 0.75, height: 1.1 }, windowed);
    });
  }
  for (const side of [0, 6])
    opening(facing(side), 0, () => {
      structure.box("putz_kalk", [1.9, 2.75, 0.16], [0, 0, 0.04], { shade: 0.5, without: "-y-z" });
      for (let i = 0; i < 5; i++)
        structure.box("laden_holz", [0.27, 2.4, 0.05], [-0.56 + i * 0.28, 0, 0.13], {
          shade: draw.between(0.36, 0.56),
          without: "-y-z",
        });
    });
  // The gallery: boards on struts, with a rail.
  const out = 5.9;
  const around = 14;
  roundWall(structure, "balken", {
    rings: [
      [radiusAt(gallery) - 0.1, gallery - 0.12],
      [out, gallery - 0.12],
    ].reverse() as [number, number][],
    sides: around,
    shade: 0.2,
  });
  roundWall(structure, "balken", {
    rings: [
      [out, gallery - 0.12],
      [out, gallery + 0.06],
      [radiusAt(gallery) - 0.1, gallery + 0.06],
    ],
    sides: around,
    shade: 0.58,
    spread: 0.12,
  });
  const rim = (i: number, y: number): Point => [
    Math.sin((i / around) * 2 * Math.PI) * (out - 0.1),
    y,
    Math.cos((i / around) * 2 * Math.PI) * (out - 0.1),
  ];
  for (let i = 0; i < around; i++) {
    pole(structure, "balken", rim(i, gallery), rim(i, gallery + 1.05), 0.045, 0.045, 3, 0.5);
    for (const y of [0.55, 1.03])
      pole(structure, "balken", rim(i, gallery + y), rim(i + 1, gallery + y), 0.04, 0.04, 3, 0.5);
    const [x, , z] = rim(i, 0);
    if (i % 2 === 0)
      pole(
        structure,
        "balken",
        [(x * radiusAt(3.6)) / out, 3.6, (z * radiusAt(3.6)) / out],
        [x * 0.94, gallery - 0.1, z * 0.94],
        0.09,
        0.09,
        4,
        0.35,
      );
  }
  // The cap: a boat turned over, longer than wide.
  roundWall(structure, "balken", {
    rings: [
      [radiusAt(wallTop) - 0.1, wallTop],
      [2.95, wallTop],
      [2.95, wallTop + 0.3],
    ],
    sides,
    shade: 0.36,
  });
  structure.within(placed({ at: [0, wallTop + 0.3, 0.1], scaled: [0.97, 1, 1.14] }), () => {
    roundWall(structure, "dach_schindel", {
      rings: [
        [2.5, 0],
        [3.05, 0],
        [2.92, 0.9],
        [2.5, 1.9],
        [1.8, 2.75],
        [0.9, 3.3],
        [0.001, 3.5],
      ],
      sides: 14,
      shade: (row) => (row === 0 ? 0.05 : 0.39 + 0.03 * row),
      spread: 0.08,
    });
  });
  const hub: Point = [0, hubY, 4.95];
  pole(structure, "balken", [0, hubY - 0.15, 2], [0, hubY, 4.8], 0.3, 0.26, 7, 0.35);
  // A tail of beams reaches down to the gallery, to turn the cap.
  for (const side of [1, -1]) {
    pole(structure, "balken", [side * 2.6, wallTop + 0.4, -1.2], [side * 0.12, gallery + 1.3, -6.7], 0.11, 0.1, 4);
    pole(structure, "balken", [side * 1.2, wallTop + 0.9, -2.8], [side * 0.1, gallery + 1.4, -6.6], 0.09, 0.08, 4);
  }
  pole(structure, "balken", [0, wallTop + 0.9, -3], [0, gallery + 1, -6.95], 0.15, 0.14, 4);
  millSails(structure, "rotor", { hub, radius: 8.45, width: 1.75, bars: 10 });
  return structure.parts();
}

import { archedDoor } from "../kit/building/arches";
import { metal, roofs, stone, timber } from "../kit/building/colours";
import { masonry, onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { battlementedWall, crown, roundTower, slit, weathering } from "./battlements";

const dark: Ramp = [0x0c0d0e, 0x24221f, 0x3d3a35];
const fieldStones: Ramp = [0x47433a, 0x8c8473, 0xbdb39c];

/** An old watchtower: rough courses, slits, battlements on corbels, and ivy on the side where it is damp. */
export function watchtower(name: string): Part[] {
  const structure = new Structure<"stein_mauer" | "tuer" | "schatten" | "dach_schiefer" | "efeu" | "metall_fahne">(
    {
      stein_mauer: fieldStones,
      tuer: timber.brown,
      schatten: dark,
      dach_schiefer: roofs.slate,
      efeu: [0x1c2c16, 0x3c5a2a, 0x6a8a44],
      metall_fahne: metal.iron,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [foot, top, wallTop] = [3.45, 2.75, 10.9];
  roundTower(structure, "stein_mauer", { radii: [foot, top], from: 0, to: wallTop, rowM: 0.45, blocks: 19 });
  const radiusAt = (y: number) => top + (foot - top) * (1 - y / wallTop) ** 2.2;
  crown(structure, "stein_mauer", { radius: top, out: 0.85, y: wallTop, height: 0.95, merlons: 10, merlonM: 0.7 });
  // A room with a roof for whoever keeps watch.
  roundWall(structure, "stein_mauer", {
    rings: [
      [1.95, wallTop + 0.1],
      [1.95, wallTop + 1.75],
    ],
    sides: 12,
    spread: 0.1,
  });
  for (const turn of [0, 1.57, 3.14, 4.71]) {
    structure.within(onRound(turn + 0.26, 1.9, wallTop + 0.85), () => {
      structure.box("schatten", [0.5, 0.7, 0.06], [0, 0, 0], { shade: 0.2, without: "-z" });
    });
  }
  roundWall(structure, "dach_schiefer", {
    rings: [
      [1.9, 0],
      [2.4, -0.06],
      [1.95, 0.42],
      [1.45, 0.95],
      [0.95, 1.48],
      [0.45, 1.98],
      [0.001, 2.35],
    ],
    sides: 14,
    shade: (row) => (row === 0 ? 0 : 0.42 + 0.03 * row),
    spread: 0.09,
    at: [0, wallTop + 1.72, 0],
  });
  const peak = wallTop + 4;
  pole(structure, "metall_fahne", [0, peak - 0.2, 0], [0, 15.4, 0], 0.035, 0.02, 5);
  const vane: Point[] = [
    [0.03, 15.04, 0],
    [0.62, 15.1, 0.04],
    [0.5, 15.2, 0.03],
    [0.62, 15.32, 0.04],
    [0.03, 15.34, 0],
  ];
  structure.face("metall_fahne", vane, 0.6);
  structure.face("metall_fahne", vane.reverse(), 0.5);
  structure.within(onRound(0, radiusAt(0.45) + 0.03, 0.45, 0.115), () => {
    archedDoor(structure, { stone: "stein_mauer", leaf: "tuer", width: 1.15, height: 2.2, stoneM: 0.34, out: 0.2 });
    for (let i = 0; i < 3; i++) {
      structure.box("stein_mauer", [1.9 + 0.2 * i, 0.17, 0.3], [0, -0.16 - 0.16 * i, 0.15 + 0.2 * i], {
        shade: draw.between(0.5, 0.66),
        without: "-z-y",
      });
    }
  });
  for (const [turn, y] of [
    [0.1, 5],
    [0.9, 3.2],
    [1.6, 6.6],
    [2.6, 4.4],
    [3.6, 7.6],
    [4.5, 3.6],
    [5.5, 7.2],
    [-0.05, 8.4],
  ]) {
    structure.within(onRound(turn, radiusAt(y + 0.5) - 0.03, y), () => {
      slit(structure, "stein_mauer", "schatten");
    });
  }
  // Ivy climbs in a few strands and spreads from them.
  for (const [turn, height] of [
    [4.9, 6.2],
    [5.25, 7.8],
    [5.55, 4.6],
    [4.6, 3.4],
    [2, 3],
  ] as const) {
    for (let i = 0; i < 15 * height; i++) {
      const y = height * draw() ** 1.5;
      const wander = turn + 0.09 * Math.sin(2.1 * y + turn * 7) + draw.between(-0.2, 0.2) * (1.15 - y / height);
      const size = draw.between(0.13, 0.27);
      structure.within(onRound(wander, radiusAt(y) + draw.between(0.03, 0.11), y, 0.3), () => {
        structure.face(
          "efeu",
          [
            [0, -size, 0],
            [size * 0.75, 0.1 * size, 0.02],
            [0, size * 0.6, -0.02],
            [-size * 0.75, 0.1 * size, 0.02],
          ],
          draw.between(0.25, 0.85),
        );
      });
    }
  }
  return structure.parts();
}

/**
 * A castle on little ground: high walls between four round towers, a keep and a hall that look over them, and a gate to
 * the road.
 */
export function castle(name: string): Part[] {
  const structure = new Structure<CastleMaterial>(
    {
      stein_mauer: [0x4d4638, 0x998c74, 0xc6b99c],
      tuer: timber.dark,
      schatten: dark,
      dach_ziegel: roofs.darkRed,
      putz_palas: stone.sand,
      metall_fahne: metal.iron,
      fahne: [0x5a1712, 0xb13a2c, 0xd8705f],
    },
    chance(name),
  );
  const [x, z, wallTop] = [6.4, 5.4, 6.7];
  // From the road nobody looks into the yard: its floor lies just below the battlements.
  for (const [side, frame] of Object.entries(wallFrames(2 * x + 1, 2 * z + 1))) {
    const [half, merlons] = side === "front" || side === "back" ? [x, 6] : [z, 5];
    // Towers cover the ends of the wall.
    const length = 2 * (half - 1.75);
    structure.within(frame, () => {
      battlementedWall(structure, "stein_mauer", {
        length,
        from: 0,
        to: wallTop,
        rowM: 0.56,
        blockM: 1.05,
        merlons,
        merlonM: 0.75,
        thick: 0.5,
        parapetM: 0.8,
      });
    });
  }
  structure.face(
    "stein_mauer",
    [
      [-x, wallTop - 0.8, z],
      [x, wallTop - 0.8, z],
      [x, wallTop - 0.8, -z],
      [-x, wallTop - 0.8, -z],
    ],
    0.35,
  );
  for (const [atX, atZ] of [
    [x, z],
    [-x, z],
    [x, -z],
    [-x, -z],
  ])
    structure.within(placed({ at: [atX, 0, atZ] }), () => {
      cornerTower(structure, Math.atan2(atX, atZ));
    });
  structure.within(placed({ at: [-2.2, 0, -1.9] }), () => {
    const [width, top, parapetM] = [5.2, 10.3, 0.7];
    for (const frame of Object.values(wallFrames(width, width))) {
      structure.within(frame, () => {
        battlementedWall(structure, "stein_mauer", {
          length: width,
          from: wallTop - 0.8,
          to: top,
          rowM: 0.5,
          blockM: 0.95,
          merlons: 4,
          merlonM: 0.7,
          thick: 0.42,
          parapetM,
        });
      });
    }
    const [half, floor] = [width / 2 - 0.05, top - parapetM];
    structure.face(
      "stein_mauer",
      [
        [-half, floor, half],
        [half, floor, half],
        [half, floor, -half],
        [-half, floor, -half],
      ],
      0.4,
    );
    pole(structure, "metall_fahne", [0, 9.6, 0], [0, 12, 0], 0.035, 0.025, 5);
    const flag: Point[] = [
      [0.03, 11.45, 0],
      [0.95, 11.5, 0.12],
      [0.98, 11.92, 0.12],
      [0.03, 11.97, 0],
    ];
    structure.face("fahne", flag, 0.55);
    structure.face("fahne", flag.reverse(), 0.45);
    for (const turn of [0, Math.PI / 2, Math.PI, -Math.PI / 2])
      structure.within(placed({ at: [Math.sin(turn) * 2.6, 0, Math.cos(turn) * 2.6], turned: [0, turn, 0] }), () => {
        for (const across of [-1.1, 1.1]) opening(structure, [across, 8.4, 0.02], 0.2, 0.7);
      });
  });
  hall(structure);
  structure.within(placed({ at: [0.6, 0, z + 0.5] }), () => {
    gate(structure);
  });
  return structure.parts();
}

type CastleMaterial = "stein_mauer" | "tuer" | "schatten" | "dach_ziegel" | "putz_palas" | "metall_fahne" | "fahne";

/** A window: seen from far away, those of a castle are small and black. */
function opening(structure: Structure<CastleMaterial>, [x, y, z]: Point, width: number, height: number): void {
  structure.face(
    "schatten",
    [
      [x - width / 2, y, z],
      [x + width / 2, y, z],
      [x + width / 2, y + height, z],
      [x - width / 2, y + height, z],
    ],
    0.1,
  );
}

/**
 * A round tower at a corner. It has stones only as far around as one sees it from outside; `turn` is the middle of
 * that.
 */
function cornerTower(structure: Structure<CastleMaterial>, turn: number): void {
  const [radius, top, merlons] = [2, 8.3, 7];
  const reach = 0.78 * Math.PI;
  masonry(structure, "stein_mauer", {
    at: (share, y) => {
      const around = turn + (2 * share - 1) * reach;
      const out = radius + 0.1 * Math.max(0, 1 - y / 2.5);
      return [Math.sin(around) * out, y, Math.cos(around) * out];
    },
    from: 0,
    to: top,
    rows: 15,
    blocks: 9,
    shadeAt: weathering(0, top),
  });
  // Stones leave cracks between the courses, so a dark core closes them.
  roundWall(structure, "stein_mauer", {
    rings: [
      [0.92 * radius, 0],
      [0.92 * radius, top],
      [radius - 0.45, top],
      [radius - 0.45, top - 0.6],
      [0.001, top - 0.6],
    ],
    sides: 10,
    shade: (row) => [0.1, 0.6, 0.3, 0.4][row],
  });
  for (let i = 0; i < merlons; i++) {
    structure.within(onRound(turn + ((i + 0.5) / merlons) * 2 * Math.PI, radius - 0.25, top), () => {
      merlon(structure, [0.95, 0.75, 0.42], [0, 0, 0]);
    });
  }
  for (const [aside, y] of [
    [0, 6],
    [0.75, 3.6],
    [-0.75, 4.4],
  ])
    structure.within(onRound(turn + aside, radius, y), () => {
      opening(structure, [0, 0, 0.03], 0.14, 0.8);
    });
}

const merlon = (structure: Structure<CastleMaterial>, size: Point, at: Point) => {
  structure.box("stein_mauer", size, at, { shade: structure.chance.between(0.46, 0.64), without: "-y" });
};

/** The gate: a tower of its own, as wide as a cart needs. */
function gate(structure: Structure<CastleMaterial>): void {
  const [half, out, top] = [2.1, 1, 7.7];
  const walls = [
    [placed({ at: [0, 0, out] }), half],
    [placed({ at: [half, 0, out / 2], turned: [0, Math.PI / 2, 0] }), out / 2],
    [placed({ at: [-half, 0, out / 2], turned: [0, -Math.PI / 2, 0] }), out / 2],
  ] as const;
  for (const [frame, length] of walls) {
    structure.within(frame, () => {
      masonry(structure, "stein_mauer", {
        at: (share, y) => [(2 * share - 1) * length, y, 0],
        from: 0,
        to: top,
        rows: 14,
        blocks: length > 1 ? 4 : 1,
        shadeAt: weathering(0, top),
      });
    });
  }
  structure.box("stein_mauer", [2 * half, top - 6, 0.5], [0, 6, -0.25], { shade: 0.45, without: "-y+z" });
  structure.face(
    "stein_mauer",
    [
      [-half, top, out],
      [half, top, out],
      [half, top, 0],
      [-half, top, 0],
    ],
    0.55,
  );
  for (const x of [-1.75, -0.58, 0.58, 1.75]) merlon(structure, [0.7, 0.75, 0.45], [x, top, out - 0.225]);
  structure.within(placed({ at: [0, 0, out] }), () => {
    archedDoor(structure, { stone: "stein_mauer", leaf: "tuer", width: 2.1, height: 3, stoneM: 0.36 });
    for (const x of [-1.2, 1.2]) opening(structure, [x, 5.4, 0.02], 0.16, 0.8);
    structure.box("fahne", [0.75, 1.5, 0.04], [0, 4.5, 0.04], { shade: 0.55, without: "-z" });
  });
}

/** The lord's hall: plaster and tiles that look over the wall. */
function hall(structure: Structure<CastleMaterial>): void {
  const { chance: draw } = structure;
  const [half, long, foot, wallTop, ridge] = [1.9, 3.6, 5.9, 7.6, 9.9];
  structure.within(placed({ at: [3.1, 0, -1] }), () => {
    structure.box("putz_palas", [2 * half, wallTop - foot, 2 * long], [0, foot, 0], { shade: 0.56, without: "-y+y" });
    for (const way of [1, -1]) {
      const gable: Point[] = [
        [-half, wallTop, way * long],
        [half, wallTop, way * long],
        [0, ridge - 0.1, way * long],
      ];
      structure.face("putz_palas", way > 0 ? gable : gable.reverse(), 0.52);
      for (let row = 0; row < 4; row++)
        for (let part = 0; part < 4; part++) {
          const at = (down: number, along: number): Point => [
            way * (half + 0.3) * down,
            ridge - (ridge - wallTop + 0.35) * down,
            (along * 2 - 1) * (long + 0.25),
          ];
          const [top, low, from, to] = [row / 4, (row + 1) / 4, part / 4, (part + 1) / 4];
          const quad = [at(low, to), at(low, from), at(top, from), at(top, to)];
          structure.face("dach_ziegel", way > 0 ? quad : quad.reverse(), 0.5 + draw.between(-0.1, 0.1));
        }
    }
    opening(structure, [0, wallTop + 0.3, long + 0.02], 0.35, 0.6);
    structure.box("stein_mauer", [0.6, 1.3, 0.6], [0.7, ridge - 1, 1.6], { shade: 0.45, without: "-y" });
  });
}

import { stake } from "../kit/building/bars";
import { metal, paint, stone, timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface ArrowBoard<Material extends string> {
  board: Material;
  /** What its point is painted with, where that differs from the board. */
  tip?: Material;
  /** Middle of its lower edge at the post. */
  at: Point;
  length: number;
  height: number;
  /** Where it points: 1 towards +x, -1 towards -x. */
  way: 1 | -1;
  /** How far it reaches past the post with its blunt end. */
  behind?: number;
  turned?: number;
}

/** A board with one pointed end, for a signpost. */
function arrowBoard<Material extends string>(structure: Structure<Material>, form: ArrowBoard<Material>): void {
  const { board, tip, at, length, height, way, behind = 0.12, turned: turn = 0 } = form;
  const { chance: draw } = structure;
  const [half, neck] = [0.016, length - behind - height * 0.5];
  const shade = draw.between(0.48, 0.62);
  structure.within(placed({ at, turned: [0, turn, draw.between(-0.015, 0.015)] }), () => {
    for (const face of [1, -1]) {
      // From behind, everything runs the other way.
      const side = face * way;
      const flat = (material: Material, corners: readonly (readonly [x: number, y: number])[], light: number) => {
        const places = corners.map(([x, y]): Point => [way * x, y, face * half]);
        structure.face(material, side > 0 ? places : places.reverse(), light);
      };
      flat(
        board,
        [
          [-behind, 0],
          [neck, 0],
          [neck, height],
          [-behind, height],
        ],
        shade,
      );
      flat(
        tip ?? board,
        [
          [neck, 0],
          [length - behind, height / 2],
          [neck, height],
        ],
        shade,
      );
    }
    const outline = [
      [-behind, 0],
      [neck, 0],
      [length - behind, height / 2],
      [neck, height],
      [-behind, height],
    ] as const;
    outline.forEach(([x, y], i) => {
      const [nextX, nextY] = outline[(i + 1) % outline.length];
      const edge: Point[] = [
        [way * x, y, half],
        [way * x, y, -half],
        [way * nextX, nextY, -half],
        [way * nextX, nextY, half],
      ];
      structure.face(i === 2 || i === 1 ? (tip ?? board) : board, way > 0 ? edge : edge.reverse(), i > 1 ? 0.7 : 0.2);
    });
  });
}

const white: Ramp = [0x8f8d86, 0xe3e1da, 0xffffff];

/** Carved boards on a round post. */
export function carvedSignpost(name: string): Part[] {
  const structure = new Structure(
    { pfosten: timber.brown, holz_schild: [0x4c3420, 0x94704a, 0xc29c70] as Ramp },
    chance(name),
  );
  stake(structure, "pfosten", [-0.05, 0, -0.08], 2.2, { radius: 0.068, sides: 8, lean: 0.025 });
  arrowBoard(structure, {
    board: "holz_schild",
    at: [-0.06, 1.8, 0.02],
    length: 0.72,
    height: 0.2,
    way: 1,
    turned: -0.16,
  });
  arrowBoard(structure, {
    board: "holz_schild",
    at: [-0.05, 1.52, 0.025],
    length: 0.64,
    height: 0.18,
    way: -1,
    turned: -0.12,
  });
  arrowBoard(structure, { board: "holz_schild", at: [-0.05, 1.28, 0.02], length: 0.58, height: 0.16, way: 1 });
  return structure.parts();
}

/** Yellow signs for walkers on a tube of zinc, and a green one for cyclists below. */
export function hikingSignpost(name: string): Part[] {
  const structure = new Structure(
    {
      metall_rohr: metal.zinc,
      lack_gelb: [0x8a6410, 0xe6b422, 0xffd95e] as Ramp,
      lack_rot: paint.red,
      lack_gruen: [0x0e4a2c, 0x1d7a48, 0x4ba070] as Ramp,
      lack_weiss: white,
    },
    chance(name),
  );
  const height = 2.72;
  pole(structure, "metall_rohr", [0, 0, -0.06], [0, height - 0.01, -0.06], 0.032, 0.032, 6, 0.5);
  turned(
    structure,
    "metall_rohr",
    [
      [0.036, 0],
      [0.036, 0.04],
      [0.001, 0.055],
    ],
    [0, height - 0.055, -0.06],
    6,
    0.4,
  );
  for (const [y, way, length, turn] of [
    [2.42, 1, 0.76, -0.18],
    [2.2, 1, 0.76, -0.18],
    [1.98, -1, 0.73, -0.14],
  ] as const) {
    arrowBoard(structure, {
      board: "lack_gelb",
      tip: y === 2.2 ? "lack_rot" : undefined,
      at: [-way * 0.04, y, 0.005],
      length,
      height: 0.175,
      way,
      turned: turn,
      behind: 0.1,
    });
  }
  arrowBoard(structure, {
    board: "lack_weiss",
    tip: "lack_gruen",
    at: [0.02, 1.74, 0.005],
    length: 0.5,
    height: 0.16,
    way: -1,
    behind: 0.08,
  });
  for (const y of [1.79, 2.05, 2.27, 2.49])
    structure.box("metall_rohr", [0.09, 0.03, 0.085], [0, y, -0.057], { shade: 0.4, without: "-y+z" });
  return structure.parts();
}

/** Boards below a small roof, with the red and white mark that walkers follow. */
export function roofedSignpost(name: string): Part[] {
  const structure = new Structure(
    {
      pfosten: timber.grey,
      holz_schild: timber.silver,
      dach_schindel: timber.silver,
      lack_rot: [0x5f1811, 0xb03024, 0xd56a58] as Ramp,
      lack_weiss: white,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const height = 2.3;
  structure.box("pfosten", [0.11, height - 0.07, 0.11], [0, 0, -0.05], {
    turned: [0.01, 0, -0.012],
    shade: 0.42,
    without: "-y+y",
  });
  for (const side of [1, -1]) {
    for (let row = 0; row < 2; row++) {
      const [inner, outer] = [0.17 * row, 0.17 * (row + 1) + 0.02];
      const at = (x: number, z: number, lift: number): Point => [
        side * x,
        height - 0.75 * x - 0.012 + lift - (row === 0 ? 0 : 0.006),
        z,
      ];
      for (const [near, far] of [
        [0.13, -0.02],
        [-0.02, -0.18],
      ]) {
        const corners = [
          at(outer, near, 0.014),
          at(outer, far, 0.014),
          at(inner, far, row ? 0 : 0.012),
          at(inner, near, row ? 0 : 0.012),
        ];
        structure.face("dach_schindel", side > 0 ? corners : corners.reverse(), draw.between(0.45, 0.75));
      }
      const step = [at(outer, 0.13, -0.02), at(outer, -0.18, -0.02), at(outer, -0.18, 0.014), at(outer, 0.13, 0.014)];
      structure.face("dach_schindel", side > 0 ? step : step.reverse(), 0.15);
    }
    const under = [
      [0, height - 0.03, 0.12],
      [side * 0.35, height - 0.29, 0.12],
      [side * 0.35, height - 0.29, -0.17],
      [0, height - 0.03, -0.17],
    ] as Point[];
    structure.face("dach_schindel", side > 0 ? under.reverse() : under, 0.15);
    const edge = [
      [0, height - 0.03, 0.131],
      [side * 0.36, height - 0.3, 0.131],
      [side * 0.36, height - 0.26, 0.131],
      [0, height, 0.131],
    ] as Point[];
    structure.face("pfosten", side > 0 ? edge : edge.reverse(), 0.6);
    structure.face(
      "pfosten",
      (side > 0 ? edge.toReversed() : edge).map(([x, y]): Point => [x, y, -0.181]),
      0.5,
    );
  }
  arrowBoard(structure, { board: "holz_schild", at: [0.02, 1.72, 0.03], length: 0.68, height: 0.18, way: 1 });
  arrowBoard(structure, { board: "holz_schild", at: [-0.02, 1.48, 0.03], length: 0.66, height: 0.18, way: -1 });
  for (const [y, material] of [
    [1.2, "lack_rot"],
    [1.13, "lack_weiss"],
    [1.06, "lack_rot"],
  ] as const) {
    structure.box(material, [0.118, 0.07, 0.118], [0.008, y, -0.042], { shade: 0.55, without: "-y+y" });
  }
  return structure.parts();
}

/** High up nothing can be dug in: a crooked trunk in a heap of stones. */
export function cairnSignpost(name: string): Part[] {
  const structure = new Structure(
    {
      pfosten: timber.silver,
      holz_schild: timber.grey,
      steinhaufen: stone.grey,
      lack_rot: [0x5f1811, 0xb03024, 0xd56a58] as Ramp,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const height = 2.3;
  const bend: Point[] = [
    [0.02, 0, -0.07],
    [-0.03, 0.8, -0.08],
    [0.03, 1.5, -0.07],
    [0, height - 0.22, -0.075],
  ];
  for (let i = 1; i < bend.length; i++)
    pole(structure, "pfosten", bend[i - 1], bend[i], 0.062 - 0.004 * i, 0.058 - 0.004 * i, 7, 0.46);
  pole(structure, "lack_rot", bend[3], [0, height - 0.03, -0.075], 0.05, 0.047, 7, 0.5);
  turned(
    structure,
    "lack_rot",
    [
      [0.047, 0],
      [0.001, 0.03],
    ],
    [0, height - 0.03, -0.075],
    7,
    0.7,
  );
  arrowBoard(structure, {
    board: "holz_schild",
    at: [-0.03, 1.74, 0.01],
    length: 0.68,
    height: 0.19,
    way: 1,
    turned: 0.1,
  });
  arrowBoard(structure, {
    board: "holz_schild",
    at: [0.04, 1.49, 0.01],
    length: 0.62,
    height: 0.18,
    way: -1,
    turned: 0.08,
  });
  arrowBoard(structure, {
    board: "holz_schild",
    at: [-0.02, 1.27, 0.01],
    length: 0.5,
    height: 0.16,
    way: 1,
    turned: -0.14,
  });
  for (const [x, z, size, high] of [
    [-0.22, 0.06, 0.13, 0.2],
    [0.02, 0.1, 0.12, 0.24],
    [0.23, 0.04, 0.14, 0.17],
    [0.14, -0.12, 0.1, 0.26],
    [-0.04, 0.02, 0.11, 0.37],
  ]) {
    structure.within(placed({ at: [x, 0, z], turned: [0, draw.between(0, 2), 0], scaled: [1.15, 1, 0.85] }), () =>
      roundWall(structure, "steinhaufen", {
        rings: [
          [size * 0.95, 0],
          [size, high * 0.6],
          [size * 0.55, high],
          [0.001, high * 1.01],
        ],
        sides: 5,
        shade: (row) => draw.between(0.4, 0.55) + 0.1 * row,
        spread: 0.1,
      }),
    );
  }
  return structure.parts();
}

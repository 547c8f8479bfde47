import { metal, stone, timber } from "../kit/building/colours";
import { lying, masonry, onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole, ring, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

const dark: Ramp = [0x0a0d0e, 0x141a1c, 0x2c3a3e];
const rope: Ramp = [0x57462e, 0xa08a62, 0xd0bb92];

interface Curb {
  radius: number;
  height: number;
  rows: number;
  blocks: number;
}

/** A ring of stones around a dark shaft. */
function curb<Material extends string>(
  structure: Structure<Material>,
  wall: Material,
  shaft: Material,
  { radius, height, rows, blocks }: Curb,
): void {
  const { chance: draw } = structure;
  const at = (share: number, y: number): Point => {
    const turn = share * 2 * Math.PI;
    const out = radius * (1.03 - (0.05 * y) / height);
    return [Math.sin(turn) * out, y, Math.cos(turn) * out];
  };
  masonry(structure, wall, {
    at,
    from: 0,
    to: height - 0.1,
    rows,
    blocks,
    isClosed: true,
    shadeAt: (y) => 0.38 + (0.2 * y) / height,
  });
  for (let i = 0; i < 9; i++) {
    const size: Point = [2 * radius * Math.tan(Math.PI / 9) * 1.02, 0.1 + draw.between(-0.012, 0), 0.32];
    structure.within(onRound(((i + 0.5) / 9) * 2 * Math.PI, radius - 0.1, height - 0.1), () =>
      structure.box(wall, size, [0, 0, 0], {
        turned: [0, draw.between(-0.03, 0.03), 0],
        shade: draw.between(0.48, 0.72),
      }),
    );
  }
  const inner = radius - 0.25;
  const sides = 9;
  for (let i = 0; i < sides; i++) {
    const [from, to] = [i, i + 1].map((edge) => (edge / sides) * 2 * Math.PI);
    const corner = (turn: number, y: number): Point => [Math.sin(turn) * inner, y, Math.cos(turn) * inner];
    structure.face(
      wall,
      [corner(to, height - 0.5), corner(from, height - 0.5), corner(from, height - 0.04), corner(to, height - 0.04)],
      0.12,
    );
  }
  roundWall(structure, shaft, {
    rings: [
      [inner, height - 0.5],
      [0.001, height - 0.5],
    ],
    sides,
    shade: 0.3,
  });
}

/** A bucket of staves, half full. */
function bucket<Material extends string>(
  structure: Structure<Material>,
  wood: Material,
  iron: Material,
  at: Point,
  tilt = 0,
): void {
  structure.within(placed({ at, turned: [0, 0.4, tilt] }), () => {
    roundWall(structure, wood, {
      rings: [
        [0.11, 0],
        [0.14, 0.26],
      ],
      sides: 9,
      shade: 0.5,
      spread: 0.14,
    });
    roundWall(structure, iron, {
      rings: [
        [0.139, 0.235],
        [0.001, 0.2],
      ],
      sides: 7,
      shade: 0.1,
    });
    for (const y of [0.05, 0.18])
      roundWall(structure, iron, {
        rings: [
          [0.12 + 0.115 * y, y],
          [0.123 + 0.115 * y, y + 0.025],
        ],
        sides: 9,
        shade: 0.5,
        spread: 0.04,
      });
    const handle = Array.from({ length: 5 }, (_, i): Point => [
      Math.cos((i * Math.PI) / 4) * 0.14,
      0.24 + Math.sin((i * Math.PI) / 4) * 0.15,
      0,
    ]);
    for (let i = 1; i < handle.length; i++) pole(structure, iron, handle[i - 1], handle[i], 0.007, 0.007, 3, 0.5);
  });
}

/** Two posts carry a roof and a windlass with its crank. */
export function roofedWell(name: string): Part[] {
  const structure = new Structure(
    {
      steinring: stone.grey,
      holz_balken: timber.brown,
      dach_schindel: timber.grey,
      schacht_glas: dark,
      metall_reif: metal.iron,
      seil: rope,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [height, eaves, half, out] = [3, 2.1, 1.08, 1.06];
  curb(structure, "steinring", "schacht_glas", { radius: 0.88, height: 0.88, rows: 4, blocks: 11 });
  for (const side of [-1, 1]) {
    structure.box("holz_balken", [0.13, eaves + 0.24, 0.13], [side * 0.86, 0, 0], {
      turned: [0, 0, side * 0.01],
      shade: 0.42,
      without: "-y+y",
    });
    structure.box("holz_balken", [0.11, 0.11, 1.62], [side * 0.86, eaves - 0.02, 0], { shade: 0.4 });
    for (const way of [-1, 1]) {
      structure.within(placed({ at: [side * 0.86, eaves - 0.42, way * 0.06], turned: [way * 0.75, 0, 0] }), () =>
        structure.box("holz_balken", [0.08, 0.62, 0.08], [0, 0, 0], { shade: 0.38, without: "-y+y" }),
      );
    }
    // The gable is boarded.
    for (let i = 0; i < 6; i++) {
      const [from, to] = [i, i + 1].map((edge) => -0.84 + 0.28 * edge);
      const top = (z: number) => eaves + 0.07 + (height - eaves - 0.19) * (1 - Math.abs(z) / 0.84);
      const [x, foot] = [side * 0.93, eaves + 0.05];
      const board: Point[] = [
        [x, foot, -side * from],
        [x, foot, -side * to],
        [x, top(to), -side * to],
        [x, top(from), -side * from],
      ];
      const shade = draw.between(0.35, 0.62);
      structure.face("holz_balken", board, shade);
      structure.face("holz_balken", board.map(([x, y, z]): Point => [x - side * 0.03, y, z]).reverse(), shade - 0.2);
    }
  }
  shingleRoof(structure, "dach_schindel", "holz_balken", { half, out, eaves: eaves - 0.04, height });
  const drum = 1.48;
  structure.within(lying([0, drum, 0]), () => {
    roundWall(structure, "holz_balken", {
      rings: [
        [0.085, -0.8],
        [0.085, 0.8],
      ],
      sides: 8,
      shade: 0.5,
      spread: 0.12,
    });
    // Turns of rope lie side by side.
    const turns = [
      [0.1, -0.22],
      [0.115, -0.2],
      [0.1, -0.12],
      [0.115, -0.06],
      [0.1, 0],
      [0.115, 0.06],
      [0.1, 0.14],
    ] as const;
    roundWall(structure, "seil", { rings: turns, sides: 8, shade: (row) => 0.4 + 0.2 * (row % 2), spread: 0.06 });
  });
  pole(structure, "metall_reif", [0.8, drum, 0], [1.02, drum, 0], 0.018, 0.018, 5, 0.5);
  pole(structure, "metall_reif", [1.02, drum, 0], [1.02, drum - 0.26, 0.12], 0.018, 0.018, 5, 0.5);
  pole(structure, "holz_balken", [0.98, drum - 0.26, 0.12], [1.1, drum - 0.26, 0.12], 0.024, 0.024, 6, 0.6);
  pole(structure, "seil", [0.02, drum, 0.1], [0.02, 1.2, 0.1], 0.012, 0.012, 4, 0.5);
  bucket(structure, "holz_balken", "metall_reif", [0.02, 0.82, 0.1]);
  return structure.parts();
}

interface ShingleRoof {
  /** Half of its length along the ridge. */
  half: number;
  /** Distance from the ridge to the eaves, seen from above. */
  out: number;
  eaves: number;
  height: number;
}

/** Rows of shingles, their ridge along x. */
export function shingleRoof<Material extends string>(
  structure: Structure<Material>,
  shingles: Material,
  wood: Material,
  { half, out, eaves, height }: ShingleRoof,
): void {
  const { chance: draw } = structure;
  const [rows, columns] = [5, 6];
  for (const side of [1, -1]) {
    const at = (share: number, x: number, lift = 0): Point => [
      side * x,
      height - 0.02 - (height - eaves) * share + lift,
      side * out * share,
    ];
    for (let row = 0; row < rows; row++) {
      const [top, low] = [row / rows, (row + 1) / rows];
      for (let i = 0; i < columns; i++) {
        const [from, to] = [i, i + 1].map((edge) => -half + (2 * half * edge) / columns);
        const kick = draw.between(0.012, 0.03);
        structure.face(
          shingles,
          [at(low, from, kick), at(low, to, kick), at(top, to), at(top, from)],
          draw.between(0.32, 0.74),
        );
        structure.face(
          shingles,
          [at(low, from, -0.015), at(low, to, -0.015), at(low, to, kick), at(low, from, kick)],
          0.12,
        );
      }
    }
    structure.face(wood, [at(0, -half, -0.05), at(0, half, -0.05), at(1, half, -0.05), at(1, -half, -0.05)], 0.2);
    for (const end of [1, -1]) {
      const x = end * (half + 0.01);
      const verge = [at(1, x, -0.1), at(0, x, -0.1), at(0, x, 0.02), at(1, x, 0.02)];
      structure.face(wood, end > 0 ? verge : verge.reverse(), 0.55);
    }
  }
  structure.box(wood, [2 * half, 0.05, 0.14], [0, height - 0.05, 0], { shade: 0.5, without: "-y" });
}

/** Two forked trunks, a beam and a wheel; the bucket waits on the rim. */
export function pulleyWell(name: string): Part[] {
  const structure = new Structure(
    {
      steinring: stone.sand,
      stamm_gabel: [0x3a2f25, 0x7d6b57, 0xae9b84] as Ramp,
      schacht_glas: dark,
      metall_reif: metal.rust,
      seil: rope,
      holz_eimer: timber.grey,
    },
    chance(name),
  );
  const height = 2.6;
  curb(structure, "steinring", "schacht_glas", { radius: 0.84, height: 0.8, rows: 4, blocks: 10 });
  for (const side of [-1, 1]) {
    const line: Point[] = [
      [side * 0.93, 0, 0.02],
      [side * 0.88, 0.9, -0.02],
      [side * 0.85, 1.7, 0.02],
      [side * 0.83, 2.1, 0],
    ];
    for (let i = 1; i < line.length; i++)
      pole(structure, "stamm_gabel", line[i - 1], line[i], 0.085 - 0.008 * i, 0.08 - 0.008 * i, 7, 0.45);
    for (const way of [-1, 1])
      pole(
        structure,
        "stamm_gabel",
        [side * 0.83, 2.06, 0],
        [side * 0.84, way > 0 ? height : 2.52, way * 0.17],
        0.05,
        0.036,
        6,
        0.5,
      );
  }
  for (const [from, to] of [
    [-1, -0.3],
    [-0.3, 0.35],
    [0.35, 1],
  ]) {
    const at = (x: number): Point => [x, 2.3 - 0.03 * Math.cos(2 * x), 0.015 * Math.sin(5 * x)];
    pole(structure, "stamm_gabel", at(from), at(to), 0.068, 0.064, 7, 0.5);
  }
  const wheel = 2.02;
  ring(structure, "metall_reif", [0, wheel, 0], 0.13, 0.022, { turned: [0, 0, 0], round: 12, sides: 4, shade: 0.45 });
  for (let i = 0; i < 3; i++) {
    structure.within(placed({ at: [0, wheel, 0], turned: [0, 0, (i * Math.PI) / 3] }), () =>
      structure.box("metall_reif", [0.24, 0.016, 0.012], [0, -0.008, 0], { shade: 0.4 }),
    );
  }
  for (const z of [-0.035, 0.035])
    structure.box("metall_reif", [0.03, 0.26, 0.008], [0, wheel - 0.02, z], { shade: 0.4, without: "-y+y" });
  pole(structure, "seil", [-0.14, wheel, 0], [-0.12, 0.5, 0], 0.012, 0.012, 4, 0.5);
  // The other end is tied to a post.
  pole(structure, "seil", [0.12, wheel - 0.06, 0], [0.84, 1.1, 0.04], 0.012, 0.012, 4, 0.5);
  for (const y of [1.06, 1.09, 1.12])
    ring(structure, "seil", [0.875, y, 0], 0.085, 0.013, { round: 7, sides: 3, shade: 0.5 });
  bucket(structure, "holz_eimer", "metall_reif", [-0.3, 0.8, 0.66]);
  turned(
    structure,
    "steinring",
    [
      [0.3, 0],
      [0.28, 0.1],
      [0.001, 0.12],
    ],
    [0.35, 0, 0.78],
    7,
    0.4,
  );
  return structure.parts();
}

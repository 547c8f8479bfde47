import { metal, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, ring, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { rope } from "./fittings";
import { hemp } from "./rowing";

interface Parasol {
  cloth: Ramp;
  radius: number;
  loungers: boolean;
}

export const parasols: Record<string, Parasol> = {
  nb_schirm_rot: { cloth: [0x6d1a16, 0xc23d31, 0xe27767], radius: 1.2, loungers: false },
  nb_schirm_blau: { cloth: [0x173a5c, 0x2f6fa3, 0x74a9cf], radius: 1.2, loungers: false },
  nb_schirm_liegen: { cloth: [0x8a6a1e, 0xdcb04a, 0xf2d68e], radius: 1.3, loungers: true },
};

const white: Ramp = [0x98968e, 0xe9e6db, 0xfcfaf3];

type BeachMaterial = "stoff" | "stoff_weiss" | "holz_stiel";

/** Builds a parasol: striped cloth on eight ribs, with a hem that hangs. */
export function parasol(name: string, { cloth, radius, loungers }: Parasol): Part[] {
  const structure = new Structure<BeachMaterial>(
    { stoff: cloth, stoff_weiss: white, holz_stiel: [0x6c5434, 0xb59468, 0xdcc49c] },
    chance(name),
  );
  pole(structure, "holz_stiel", [0, 0, 0], [0, 2.4, 0], 0.028, 0.022, 6);
  const ribs = 8;
  const rings = [
    [0.03, 2.34],
    [0.56 * radius, 2.2],
    [radius, 1.86],
    [radius, 1.72],
  ] as const;
  const corner = (i: number, [out, y]: readonly [number, number]): Point => [
    Math.sin((i / ribs) * 2 * Math.PI) * out,
    y,
    Math.cos((i / ribs) * 2 * Math.PI) * out,
  ];
  for (let i = 0; i < ribs; i++) {
    const material = i % 2 ? "stoff" : "stoff_weiss";
    for (let row = 1; row < rings.length; row++) {
      const [high, low] = [rings[row - 1], rings[row]];
      const quad = [corner(i, low), corner(i + 1, low), corner(i + 1, high), corner(i, high)];
      structure.face(material, quad, 0.62 - 0.06 * row);
      structure.face(material, quad.map(([x, y, z]): Point => [x * 0.985, y - 0.02, z * 0.985]).reverse(), 0.24);
    }
    if (i % 2) pole(structure, "holz_stiel", [0, 1.85, 0], corner(i, [0.56 * radius, 2.17]), 0.009, 0.009, 3, 0.3);
  }
  if (loungers)
    for (const side of [1, -1])
      structure.within(placed({ at: [side * 1.13, 0, 0.1 * side], turned: [0, 0.02 * side, 0] }), () => {
        lie(structure, side > 0);
      });
  return structure.parts();
}

export function lounger(name: string): Part[] {
  const structure = new Structure<BeachMaterial>(
    { stoff: [0x17505c, 0x3390a0, 0x82c3cc], stoff_weiss: white, holz_stiel: [0x6c5434, 0xb59468, 0xdcc49c] },
    chance(name),
  );
  lie(structure, true);
  return structure.parts();
}

/** A wooden lounger whose back is raised at −z. With `hasTowel`, somebody has left a towel on it. */
function lie(structure: Structure<BeachMaterial>, hasTowel: boolean): void {
  const { chance: draw } = structure;
  const [seat, hinge, foot] = [0.34, -0.3, 0.95];
  for (const side of [1, -1]) {
    structure.box(
      "holz_stiel",
      [0.05, 0.07, foot - hinge + 0.62],
      [side * 0.32, seat - 0.07, (foot + hinge - 0.62) / 2],
      { shade: 0.42 },
    );
    for (const z of [foot - 0.12, hinge - 0.45])
      structure.box("holz_stiel", [0.05, seat - 0.07, 0.06], [side * 0.32, 0, z], { shade: 0.36, without: "-y+y" });
  }
  for (let i = 0; i < 6; i++)
    structure.box("holz_stiel", [0.66, 0.02, 0.16], [0, seat, hinge + 0.12 + i * 0.205], {
      shade: draw.between(0.46, 0.64),
      without: "-y",
    });
  const lean = 0.82;
  structure.within(placed({ at: [0, seat, hinge], turned: [lean, 0, 0] }), () => {
    for (let i = 0; i < 4; i++)
      structure.box("holz_stiel", [0.66, 0.02, 0.14], [0, 0, -0.08 - i * 0.165], { shade: draw.between(0.46, 0.64) });
  });
  if (!hasTowel) return;
  for (let i = 0; i < 5; i++) {
    const [from, to] = [hinge + 0.1 + i * 0.2, hinge + 0.3 + i * 0.2];
    const [material, top] = [i % 2 ? "stoff" : "stoff_weiss", seat + 0.03] as const;
    structure.face(
      material,
      [
        [-0.25, top, to],
        [0.27, top, to],
        [0.27, top, from],
        [-0.25, top, from],
      ],
      0.6,
    );
    if (i === 0 || i === 4) continue;
    // The towel's middle has slipped over the edge, and hangs outside the rail.
    const [edge, low] = [0.355, seat - 0.18];
    structure.face(
      material,
      [
        [0.27, top, to],
        [edge, top, to],
        [edge, top, from],
        [0.27, top, from],
      ],
      0.58,
    );
    structure.face(
      material,
      [
        [edge, low, to],
        [edge, low, from],
        [edge, top, from],
        [edge, top, to],
      ],
      0.5,
    );
  }
}

/** An old anchor that stands in the sand, with its rope. */
export function anchor(name: string): Part[] {
  const structure = new Structure<"metall_rost" | "tau" | "holz_stock">(
    { metall_rost: metal.rust, tau: hemp, holz_stock: timber.grey },
    chance(name),
  );
  pole(structure, "metall_rost", [0, 0.06, 0], [0, 1.42, 0], 0.05, 0.036, 6);
  ring(structure, "metall_rost", [0, 1.5, 0], 0.08, 0.02, { turned: [0, 0, 0], round: 9 });
  pole(structure, "holz_stock", [0, 1.28, -0.25], [0, 1.28, 0], 0.025, 0.05, 6);
  pole(structure, "holz_stock", [0, 1.28, 0], [0, 1.28, 0.25], 0.05, 0.025, 6);
  for (const side of [1, -1]) {
    const bend = [
      [0, 0.05],
      [0.2, 0.09],
      [0.37, 0.22],
      [0.49, 0.44],
    ].map(([x, y]): Point => [side * x, y, 0]);
    for (let i = 1; i < bend.length; i++)
      pole(structure, "metall_rost", bend[i - 1], bend[i], 0.056 - 0.008 * i, 0.05 - 0.008 * i, 6);
    // A fluke looks up along the arm.
    const fluke: Point[] = [
      [side * 0.55, 0.5, 0],
      [side * 0.37, 0.34, 0.11],
      [side * 0.3, 0.2, 0],
      [side * 0.37, 0.34, -0.11],
    ];
    structure.face("metall_rost", side > 0 ? fluke : [...fluke].reverse(), 0.6);
    structure.face("metall_rost", side > 0 ? [...fluke].reverse() : fluke, 0.35);
  }
  rope(structure, "tau", [0.1, 0, 0.04], 0.16);
  return structure.parts();
}

/** Mooring rope, laid down in rings as sailors do. */
export function ropeCoil(name: string): Part[] {
  const structure = new Structure<"tau">({ tau: hemp }, chance(name));
  const { chance: draw } = structure;
  for (const [radius, y] of [
    [0.315, 0.035],
    [0.245, 0.035],
    [0.175, 0.035],
    [0.28, 0.092],
    [0.21, 0.1],
    [0.13, 0.115],
  ]) {
    ring(structure, "tau", [draw.between(-0.008, 0.008), y, draw.between(-0.008, 0.008)], radius, 0.035, {
      turned: [Math.PI / 2 + draw.between(-0.02, 0.02), 0, 0],
      round: 10,
      shade: draw.between(0.32, 0.6),
    });
  }
  return structure.parts();
}

/** A bucket of water with somebody's catch. */
export function fishBucket(name: string): Part[] {
  const structure = new Structure<"metall_eimer" | "fisch" | "wasser">(
    {
      metall_eimer: metal.zinc,
      fisch: [0x39474f, 0x8a9ca3, 0xd6dfe0],
      wasser: [0x1d2b30, 0x33474e, 0x52686f],
    },
    chance(name),
  );
  turned(
    structure,
    "metall_eimer",
    [
      [0.001, 0],
      [0.13, 0],
      [0.185, 0.33],
      [0.2, 0.34],
      [0.185, 0.34],
      [0.17, 0.28],
    ],
    [0, 0, 0],
    14,
    0.42,
  );
  turned(
    structure,
    "wasser",
    [
      [0.17, 0.28],
      [0.001, 0.281],
    ],
    [0, 0, 0],
    12,
    0.5,
  );
  const handle = Array.from({ length: 7 }, (_, i): Point => [
    -Math.cos((Math.PI * i) / 6) * 0.188,
    0.33 + Math.sin((Math.PI * i) / 6) * 0.05,
    Math.sin((Math.PI * i) / 6) * 0.16,
  ]);
  for (let i = 1; i < handle.length; i++)
    pole(structure, "metall_eimer", handle[i - 1], handle[i], 0.008, 0.008, 3, 0.3);
  for (const [x, z, turn] of [
    [0.05, 0.02, 0.4],
    [-0.06, -0.03, 2],
    [0.01, -0.08, 3.4],
  ]) {
    structure.within(placed({ at: [x, 0.24, z], turned: [0.35, turn, 0] }), () => {
      turned(
        structure,
        "fisch",
        [
          [0.034, 0],
          [0.028, 0.08],
          [0.009, 0.14],
        ],
        [0, 0, 0],
        6,
        0.4,
      );
      const tail: Point[] = [
        [0, 0.13, 0],
        [0.045, 0.2, 0],
        [0, 0.18, 0],
        [-0.045, 0.2, 0],
      ];
      structure.face("fisch", tail, 0.6);
      structure.face("fisch", tail.reverse(), 0.4);
    });
  }
  return structure.parts();
}

/** Four towers and a keep, with a moat, a flag, and the bucket that made them. */
export function sandcastle(name: string, isLow: boolean): Part[] {
  const structure = new Structure<"sand" | "eimer">(
    { sand: [0x6f5a3c, 0xb99d70, 0xdcc59a], eimer: [0x7a1d16, 0xcc3f30, 0xec7a68] },
    chance(name),
  );
  const round = isLow ? 6 : 8;
  turned(
    structure,
    "sand",
    [
      [0.62, 0],
      [0.5, 0.1],
      [0.42, 0.1],
      [0.36, 0.05],
    ],
    [-0.08, 0, 0],
    isLow ? 8 : 14,
    0.35,
  );
  turned(
    structure,
    "sand",
    [
      [0.38, 0.05],
      [0.3, 0.14],
      [0.001, 0.15],
    ],
    [-0.08, 0, 0],
    isLow ? 6 : 10,
    0.45,
  );
  const tower = (x: number, z: number, radius: number, foot: number, top: number) => {
    turned(
      structure,
      "sand",
      [
        [radius * 1.12, foot],
        [radius * 0.9, top],
        [0.001, top],
      ],
      [x, 0, z],
      round,
      0.45,
    );
    for (let i = 0; i < (isLow ? 0 : 3); i++) {
      const turn = i * 2.09;
      structure.box(
        "sand",
        [0.035, 0.035, 0.035],
        [x + Math.sin(turn) * radius * 0.72, top, z + Math.cos(turn) * radius * 0.72],
        { shade: 0.6, without: "-y" },
      );
    }
  };
  tower(-0.08, 0, 0.13, 0.12, 0.4);
  for (const [x, z] of [
    [0.2, 0.27],
    [-0.36, 0.25],
    [-0.35, -0.27],
    [0.19, -0.28],
  ])
    tower(x, z, 0.085, 0.05, 0.27);
  pole(structure, "eimer", [-0.08, 0.38, 0], [-0.08, 0.6, 0], 0.006, 0.005, 3);
  const flag: Point[] = [
    [-0.08, 0.5, 0],
    [0.03, 0.55, 0],
    [-0.08, 0.6, 0],
  ];
  structure.face("eimer", flag, 0.6);
  structure.face("eimer", flag.reverse(), 0.5);
  turned(
    structure,
    "eimer",
    [
      [0.001, 0],
      [0.065, 0],
      [0.09, 0.17],
      [0.06, 0.03],
    ],
    [0.62, 0.01, 0.4],
    round,
    0.5,
  );
  return structure.parts();
}

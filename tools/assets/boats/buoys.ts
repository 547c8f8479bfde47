import { metal } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, ring, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/** Marks the left side of a fairway: red, with a can on top and a light for the night. */
export function lightBuoy(name: string): Part[] {
  const structure = new Structure<"lack_tonne" | "bewuchs" | "metall_gestell" | "lamp_glow">(
    {
      lack_tonne: [0x5d1612, 0xb23327, 0xd7604e],
      bewuchs: [0x1e2a20, 0x3a4a36, 0x5d6c50],
      metall_gestell: metal.iron,
      lamp_glow: [0xb9a77a, 0xf2e2b4, 0xfff6da],
    },
    chance(name),
  );
  const at: Point = [0, 0, 0];
  turned(
    structure,
    "bewuchs",
    [
      [0.001, 0],
      [0.5, 0],
      [0.64, 0.16],
      [0.64, 0.4],
    ],
    at,
    12,
  );
  turned(
    structure,
    "lack_tonne",
    [
      [0.64, 0.4],
      [0.64, 0.66],
      [0.58, 0.74],
      [0.2, 0.8],
      [0.001, 0.8],
    ],
    at,
    12,
    0.5,
  );
  ring(structure, "metall_gestell", [0, 0.55, 0], 0.63, 0.03, { round: 12, sides: 4 });
  const corners = [0, 1, 2, 3].map(
    (i) => [Math.sin(((i + 0.5) * Math.PI) / 2), Math.cos(((i + 0.5) * Math.PI) / 2)] as const,
  );
  for (const [i, [x, z]] of corners.entries()) {
    pole(structure, "lack_tonne", [0.5 * x, 0.76, 0.5 * z], [0.2 * x, 1.86, 0.2 * z], 0.028, 0.022, 4);
    // Boards between the legs make the buoy visible from afar.
    const [nextX, nextZ] = corners[(i + 1) % 4];
    const board: Point[] = [
      [0.37 * x, 1.24, 0.37 * z],
      [0.37 * nextX, 1.24, 0.37 * nextZ],
      [0.24 * nextX, 1.72, 0.24 * nextZ],
      [0.24 * x, 1.72, 0.24 * z],
    ];
    structure.face("lack_tonne", board, 0.56 + 0.05 * i);
    structure.face("lack_tonne", board.reverse(), 0.25);
  }
  turned(
    structure,
    "metall_gestell",
    [
      [0.24, 1.84],
      [0.24, 1.9],
      [0.001, 1.9],
    ],
    at,
    8,
  );
  turned(
    structure,
    "lamp_glow",
    [
      [0.09, 1.9],
      [0.1, 2.08],
      [0.001, 2.12],
    ],
    at,
    7,
    0.6,
  );
  pole(structure, "metall_gestell", [0.14, 1.9, 0], [0.14, 2.26, 0], 0.014, 0.014, 3);
  pole(structure, "metall_gestell", [-0.14, 1.9, 0], [-0.14, 2.26, 0], 0.014, 0.014, 3);
  turned(
    structure,
    "lack_tonne",
    [
      [0.001, 2.24],
      [0.16, 2.24],
      [0.16, 2.55],
      [0.001, 2.55],
    ],
    at,
    9,
    0.5,
  );
  return structure.parts();
}

/** Holds a net or a boat: a ball that has bleached on top, with a flag on a stick. */
export function ballBuoy(name: string): Part[] {
  const structure = new Structure<"boje" | "fahne" | "metall_oese">(
    {
      boje: [0x7d3412, 0xd8672a, 0xf2a069],
      fahne: [0x1c2126, 0x33404a, 0x5d6b75],
      metall_oese: metal.zinc,
    },
    chance(name),
  );
  const radius = 0.4;
  const profile = Array.from({ length: 8 }, (_, i) => {
    const angle = (Math.PI * i) / 7;
    return [Math.max(0.001, Math.sin(angle) * radius), radius - Math.cos(angle) * radius] as const;
  });
  turned(structure, "boje", profile, [0, 0, 0], 12, 0.42);
  ring(structure, "metall_oese", [0, 0.38, 0], 0.395, 0.02, { round: 12, sides: 4 });
  pole(structure, "metall_oese", [0, 0.78, 0], [0.03, 1.3, 0], 0.013, 0.01, 4);
  const flag: Point[] = [
    [0.02, 1.02, 0],
    [0.33, 1.1, 0.05],
    [0.35, 1.24, 0.06],
    [0.03, 1.28, 0],
  ];
  structure.face("fahne", flag, 0.6);
  structure.face("fahne", flag.reverse(), 0.45);
  return structure.parts();
}

import { metal } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

const white: Ramp = [0x9da2a4, 0xdfe1df, 0xf7f7f3];

/** Along a blade: distance from the hub, width, thickness, and radians that it is twisted. */
const blade = [
  [1.2, 2, 2, 0],
  [3.5, 2.1, 1.9, 0.1],
  [9, 4.1, 1.2, 0.34],
  [18, 3.2, 0.7, 0.2],
  [30, 2.2, 0.42, 0.1],
  [43, 1.35, 0.25, 0.04],
  [51, 0.7, 0.12, 0.01],
  [53, 0.12, 0.05, 0],
] as const;

/** A wind turbine of today; seen from the front it turns clockwise. */
export function windTurbine(name: string): Part[] {
  const structure = new Structure<"lack_turm" | "rotor" | "metall_tuer" | "beton_fundament">(
    {
      lack_turm: white,
      rotor: white,
      metall_tuer: metal.zinc,
      beton_fundament: [0x6e6a62, 0x9e9a90, 0xc0bcb1],
    },
    chance(name),
  );
  const [hubY, hubZ] = [97.05, 4.95];
  roundWall(structure, "beton_fundament", {
    rings: [
      [3.6, 0],
      [3.5, 0.35],
      [2.2, 0.4],
    ],
    sides: 16,
  });
  roundWall(structure, "lack_turm", {
    rings: [
      [2.15, 0.3],
      [2.1, 8],
      [2.02, 22],
      [1.86, 44],
      [1.66, 68],
      [1.42, 94.9],
    ],
    sides: 18,
    shade: 0.56,
    spread: 0.004,
    isSmooth: true,
  });
  // Rings where the tower's sections are bolted together.
  for (const [radius, y] of [
    [2.035, 22],
    [1.875, 44],
    [1.675, 68],
  ])
    roundWall(structure, "metall_tuer", {
      rings: [
        [radius, y - 0.12],
        [radius, y + 0.12],
      ],
      sides: 18,
      spread: 0,
    });
  structure.box("metall_tuer", [1, 2.3, 0.12], [0, 1, 2.12], { shade: 0.4, without: "-z" });
  for (let i = 0; i < 4; i++)
    structure.box("metall_tuer", [1.2, 0.12, 0.4], [0, 0.85 - i * 0.16, 2.35 + i * 0.3], { shade: 0.5 });
  const rings = [
    [3.4, 1.55, 1.7],
    [2.2, 1.85, 2],
    [-5.2, 1.85, 1.95],
    [-7.05, 1.4, 1.35],
  ].map(([z, wide, high]) =>
    Array.from({ length: 8 }, (_, i): Point => {
      const turn = ((i + 0.5) / 8) * 2 * Math.PI;
      return [Math.sin(turn) * wide * 1.06, hubY + 0.1 + Math.cos(turn) * high * 1.04, z];
    }),
  );
  for (let part = 1; part < rings.length; part++) {
    for (let i = 0; i < 8; i++)
      structure.face(
        "lack_turm",
        [rings[part][i], rings[part][(i + 1) % 8], rings[part - 1][(i + 1) % 8], rings[part - 1][i]],
        0.52,
      );
  }
  structure.face("lack_turm", rings[0].slice().reverse(), 0.4);
  structure.face("lack_turm", rings[3], 0.42);
  structure.box("metall_tuer", [0.06, 1.1, 0.06], [0.5, hubY + 2, -5.6], { shade: 0.3 });
  structure.box("metall_tuer", [1.6, 0.5, 1.1], [0, hubY + 1.9, -4], { shade: 0.5 });
  for (let i = 0; i < 3; i++)
    structure.within(placed({ at: [0, hubY, hubZ], turned: [0, 0, (i * 2 * Math.PI) / 3] }), () => {
      oneBlade(structure);
    });
  structure.within(placed({ at: [0, hubY, hubZ], turned: [Math.PI / 2, 0, 0] }), () => {
    roundWall(structure, "rotor", {
      rings: [
        [1.75, -1.5],
        [1.85, -0.3],
        [1.6, 0.9],
        [0.9, 1.75],
        [0.001, 2.05],
      ],
      sides: 12,
      shade: 0.5,
      spread: 0,
    });
  });
  return structure.parts();
}

/** One blade, pointing up, with its leading edge at +x. */
function oneBlade(structure: Structure<"lack_turm" | "rotor" | "metall_tuer" | "beton_fundament">): void {
  const sections = blade.map(([y, wide, thick, twist]) => {
    const round = y < 5;
    const outline = round
      ? [
          [0.5, 0],
          [0, 0.5],
          [-0.5, 0],
          [0, -0.5],
        ]
      : [
          [0.32, 0],
          [0.08, 0.5],
          [-0.68, 0],
          [0.08, -0.5],
        ];
    return outline.map(([x, z]): Point => {
      const [across, out] = [x * wide, z * thick];
      return [across * Math.cos(twist) - out * Math.sin(twist), y, across * Math.sin(twist) + out * Math.cos(twist)];
    });
  });
  for (let part = 1; part < sections.length; part++) {
    const [inner, outer] = [sections[part - 1], sections[part]];
    for (let i = 0; i < 4; i++)
      structure.face("rotor", [inner[(i + 1) % 4], inner[i], outer[i], outer[(i + 1) % 4]], i < 2 ? 0.6 : 0.48);
  }
}

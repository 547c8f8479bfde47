import { metal, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { squareBale, straw, twine } from "../yards/bales";
import { rubber, tyredWheel } from "./wheels";

interface Trailer {
  height: number;
  paint: Ramp;
  hasBales?: boolean;
}

export const trailers: Record<string, Trailer> = {
  fa_trailer: { height: 1.63, paint: [0x1c3526, 0x42664a, 0x7a9678] },
  fa_trailer_hay: { height: 2.55, paint: [0x4a2016, 0x8a4630, 0xb27a60], hasBales: true },
};

/** Two axles, a bed of boards, and the drawbar towards +z. */
export function trailer(name: string, { height, paint, hasBales = false }: Trailer): Part[] {
  const structure = new Structure(
    {
      blech_wand: paint,
      holz_boden: timber.grey,
      metall_rahmen: metal.iron,
      reifen: rubber,
      felge: metal.zinc,
      stroh: straw,
      schnur: twine,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [floor, back, front, width] = [0.92, -2.48, 1.5, 2.18];
  const [length, middle] = [front - back, (front + back) / 2];
  for (const z of [-1.62, 0.72]) {
    structure.box("metall_rahmen", [1.5, 0.1, 0.1], [0, 0.38, z], { shade: 0.3 });
    for (const side of [-1, 1]) {
      tyredWheel(structure, [side * 0.82, 0.42, z], {
        tyre: "reifen",
        rim: "felge",
        radius: 0.42,
        width: 0.24,
        side,
        isLow: false,
        sides: 14,
      });
      structure.box("metall_rahmen", [0.09, 0.36, 0.5], [side * 0.5, 0.44, z], { shade: 0.25 });
    }
  }
  for (const side of [-1, 1])
    structure.box("metall_rahmen", [0.1, 0.13, length], [side * 0.5, floor - 0.17, middle], { shade: 0.4 });
  for (let i = 0; i < 9; i++) {
    const x = width * ((i + 0.5) / 9 - 0.5);
    structure.box("holz_boden", [width / 9 - 0.008, 0.05, length], [x, floor - 0.05, middle], {
      shade: draw.between(0.4, 0.62),
    });
  }
  for (const side of [-1, 1])
    structure.box("metall_rahmen", [0.07, 0.08, 1.2], [side * 0.24, 0.5, 1.85], {
      turned: [0, -side * 0.34, 0],
      shade: 0.45,
    });
  structure.box("metall_rahmen", [0.12, 0.1, 0.3], [0, 0.49, 2.36], { shade: 0.55 });
  if (hasBales) {
    const [high, deep] = [(height - floor) / 2, 0.95];
    for (let layer = 0; layer < 2; layer++) {
      for (let i = 0; i < 4 - layer; i++) {
        const at: Point = [draw.between(-0.03, 0.03), floor + high * layer, back + 0.5 + (i + layer / 2) * 0.99];
        squareBale(structure, ["stroh", "schnur"], [2.1 - 0.1 * layer, high, deep], at);
      }
    }
    structure.box("metall_rahmen", [2.1, 0.06, 0.05], [0, 2.05, front - 0.02], { shade: 0.4 });
    for (const x of [-1, -0.35, 0.35, 1])
      structure.box("metall_rahmen", [0.05, 2.08 - floor, 0.05], [x, floor, front - 0.02], { shade: 0.4 });
    return structure.parts();
  }
  // Dropsides between posts, dented and scratched.
  const wall = height - floor;
  /** One of the four ribs of a wall, from below: every other one stands out. */
  const rib = (i: number) => ({
    thick: 0.035 + 0.012 * (i % 2),
    y: floor + (wall * i) / 4,
    shade: 0.46 + 0.08 * (i % 2) + draw.between(-0.05, 0.05),
  });
  for (const side of [-1, 1]) {
    for (let part = 0; part < 2; part++) {
      for (let i = 0; i < 4; i++) {
        const { thick, y, shade } = rib(i);
        structure.box(
          "blech_wand",
          [thick, wall / 4, length / 2 - 0.07],
          [side * (width / 2 - 0.03), y, back + (length * (part + 0.5)) / 2],
          { shade },
        );
      }
    }
    for (const z of [back + 0.03, middle, front - 0.03])
      structure.box("metall_rahmen", [0.07, wall, 0.07], [side * (width / 2 - 0.035), floor, z], { shade: 0.5 });
  }
  for (const z of [back + 0.03, front - 0.03]) {
    for (let i = 0; i < 4; i++) {
      const { thick, y, shade } = rib(i);
      structure.box("blech_wand", [width - 0.14, wall / 4, thick], [0, y, z], { shade });
    }
  }
  return structure.parts();
}

import { metal, stone, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";
import { roomOf } from "./barns";

type Material = "glas" | "folie" | "rahmen" | "beton" | "bank" | "erde" | "beet";

const paints = {
  glas: [0x8fb0b8, 0xb8d4da, 0xe2f1f4],
  folie: [0xb4bab4, 0xdde2dc, 0xf6f8f4],
  rahmen: metal.zinc,
  beton: stone.grey,
  bank: timber.brown,
  erde: [0x2c2118, 0x4a3828, 0x6a5440],
  beet: [0x25421a, 0x4a7a30, 0x86ab52],
} as const;

/**
 * Keeps the order of a pane's corners if `way` is positive, else reverses it: so panes on opposite sides both face
 * outwards.
 */
const facing = (way: number, corners: Point[]): Point[] => (way > 0 ? corners : corners.reverse());

const build = (
  name: string,
  into: (structure: Structure<Material>, room: ReturnType<typeof roomOf>) => void,
): Part[] => {
  const structure = new Structure<Material>(paints, chance(name));
  into(structure, roomOf(name));
  return structure.parts();
};

/** Three naves of glass side by side, with vegetables in rows. */
export const greenhouse = (name: string): Part[] =>
  build(name, (structure, [width, depth, high]) => {
    const [naves, frames, wallTop, thick] = [3, 8, 2.45, 0.045];
    const [half, end, ridge] = [width / 2 - thick, depth / 2 - thick, high - thick];
    const nave = (2 * half) / naves;
    const bar = (from: Point, to: Point) => pole(structure, "rahmen", from, to, thick, thick, 4, 0.6);
    beds(structure, half, end, 9);
    for (const side of [-1, 1]) {
      structure.box("beton", [0.14, 0.35, 2 * end], [side * (half - 0.03), 0, 0], { without: "-y" });
      structure.box("beton", [2 * half, 0.35, 0.14], [0, 0, side * (end - 0.03)], { without: "-y" });
      structure.face(
        "glas",
        facing(side, [
          [side * half, 0.35, end],
          [side * half, 0.35, -end],
          [side * half, wallTop, -end],
          [side * half, wallTop, end],
        ]),
        0.5,
      );
    }
    for (let i = 0; i < naves; i++) {
      const [left, middle, right] = [-half + i * nave, -half + (i + 0.5) * nave, -half + (i + 1) * nave];
      for (const x of [left, right]) {
        const slope = facing(x - middle, [
          [x, wallTop, end],
          [x, wallTop, -end],
          [middle, ridge, -end],
          [middle, ridge, end],
        ]);
        structure.face("glas", slope, x === left ? 0.42 : 0.66);
      }
      bar([middle, ridge, -end], [middle, ridge, end]);
      for (const z of [-end, end]) {
        structure.face(
          "glas",
          facing(z, [
            [left, 0.35, z],
            [right, 0.35, z],
            [right, wallTop, z],
            [middle, ridge, z],
            [left, wallTop, z],
          ]),
          0.5,
        );
        bar([left, wallTop, z], [right, wallTop, z]);
        for (const x of [middle - 0.6, middle + 0.6]) bar([x, 0.1, z], [x, wallTop, z]);
      }
      for (let frame = 0; frame <= frames; frame++) {
        const z = -end + (2 * end * frame) / frames;
        for (const x of [left, right]) bar([x, wallTop, z], [middle, ridge, z]);
      }
    }
    for (let edge = 0; edge <= naves; edge++) {
      const x = -half + edge * nave;
      bar([x, wallTop, -end], [x, wallTop, end]);
      for (let frame = 0; frame <= frames; frame += edge % naves ? 4 : 1)
        bar([x, 0.1, -end + (2 * end * frame) / frames], [x, wallTop, -end + (2 * end * frame) / frames]);
    }
  });

/** Foil over hoops, closed at both ends. */
export const polytunnel = (name: string): Part[] =>
  build(name, (structure, [width, depth, high]) => {
    const [hoops, steps, thick] = [9, 8, 0.035];
    const end = depth / 2 - thick;
    const at = (step: number, z: number, more = 0): Point => {
      const turn = (Math.PI * step) / steps;
      return [-Math.cos(turn) * (width / 2 - thick + more), Math.sin(turn) ** 0.8 * (high - thick + more), z];
    };
    beds(structure, width / 2 - 0.2, end, 4);
    for (let i = 0; i <= hoops; i++) {
      const z = -end + (2 * end * i) / hoops;
      for (let step = 0; step < steps; step++) {
        pole(structure, "rahmen", at(step, z), at(step + 1, z), thick, thick, 4, 0.55);
        // Between hoops the foil sinks a little.
        if (i < hoops)
          for (const [from, to] of [
            [0, 0.5],
            [0.5, 1],
          ]) {
            const [near, far] = [from, to].map(
              (share) => [z + ((2 * end) / hoops) * share, share === 0.5 ? -0.07 : 0] as const,
            );
            const shade =
              0.3 + 0.4 * Math.sin((Math.PI * (step + 0.5)) / steps) + structure.chance.between(-0.08, 0.08);
            structure.face(
              "folie",
              [at(step, ...near), at(step, ...far), at(step + 1, ...far), at(step + 1, ...near)],
              shade,
            );
          }
      }
    }
    for (const z of [-end, end]) {
      structure.face(
        "folie",
        facing(
          -z,
          Array.from({ length: steps + 1 }, (_, step) => at(step, z)),
        ),
        0.45,
      );
      for (const x of [-0.7, 0.7]) pole(structure, "rahmen", [x, 0, z], [x, 2.1, z], 0.035, 0.035, 4);
      pole(structure, "rahmen", [-0.7, 2.1, z], [0.7, 2.1, z], 0.035, 0.035, 4);
    }
  });

function beds(structure: Structure<Material>, half: number, end: number, rows: number): void {
  structure.face(
    "erde",
    [
      [-half, 0.02, end],
      [half, 0.02, end],
      [half, 0.02, -end],
      [-half, 0.02, -end],
    ],
    0.5,
  );
  for (let row = 0; row < rows; row++) {
    const x = ((row + 0.5) / rows - 0.5) * 2 * half * 0.94;
    for (let i = 0; i < 7; i++) {
      const [height, z] = [structure.chance.between(0.5, 1.1), ((i + 0.5) / 7 - 0.5) * 2 * end * 0.94];
      structure.box("beet", [0.55, height, ((2 * end) / 7) * 0.9], [x, 0.02, z], {
        turned: [0, structure.chance.between(-0.05, 0.05), 0],
        shade: structure.chance.between(0.3, 0.6),
        without: "-y",
      });
    }
  }
}

/** A shelter of glass, a bench in it, and a sign on its own post beside it. */
export const busStop = (name: string): Part[] =>
  build(name, (structure, [width, depth, high]) => {
    const [left, right, back, front] = [-width / 2 + 0.1, width / 2 - 0.75, -depth / 2 + 0.12, depth / 2 - 0.3];
    const [middle, wide, top] = [(left + right) / 2, right - left, 2.42];
    structure.box("beton", [width, 0.1, depth], [0, 0, 0], { shade: 0.55, without: "-y" });
    for (const x of [left, middle, right])
      structure.box("rahmen", [0.07, top, 0.07], [x, 0.1, back], { shade: 0.3, without: "-y+y" });
    for (const x of [left, right]) {
      structure.box("rahmen", [0.07, top, 0.07], [x, 0.1, front], { shade: 0.3, without: "-y+y" });
      structure.face(
        "glas",
        [
          [x, 0.3, front],
          [x, 0.3, back],
          [x, 2.2, back],
          [x, 2.2, front],
        ],
        0.5,
      );
      for (const y of [0.28, 2.2])
        structure.box("rahmen", [0.05, 0.05, front - back], [x, y, (front + back) / 2], { shade: 0.3 });
    }
    structure.face(
      "glas",
      [
        [left, 0.3, back],
        [right, 0.3, back],
        [right, 2.2, back],
        [left, 2.2, back],
      ],
      0.5,
    );
    for (const y of [0.28, 2.2]) structure.box("rahmen", [wide, 0.05, 0.05], [middle, y, back], { shade: 0.3 });
    structure.box("rahmen", [wide + 0.2, 0.12, depth - 0.04], [middle, top + 0.08, 0], {
      turned: [-0.03, 0, 0],
      shade: 0.42,
    });
    for (const z of [0, 0.15, 0.3])
      structure.box("bank", [wide - 0.7, 0.04, 0.12], [middle, 0.55, back + 0.2 + z], { shade: 0.6 });
    for (const side of [-1, 1])
      structure.box("rahmen", [0.06, 0.45, 0.36], [middle + side * (wide / 2 - 0.6), 0.1, back + 0.35], {
        shade: 0.3,
        without: "-y+y",
      });
    const post = width / 2 - 0.3;
    pole(structure, "rahmen", [post, 0.1, front], [post, high, front], 0.035, 0.035, 6, 0.4);
    structure.box("folie", [0.46, 0.5, 0.04], [post, high - 0.56, front + 0.05], { shade: 0.7 });
    structure.box("beet", [0.46, 0.12, 0.05], [post, high - 0.18, front + 0.05], { shade: 0.3 });
  });

import { lerp } from "../../../src/core/easing";
import { stone } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface WallForm {
  length: number;
  height: number;
  /** Thickness of the wall at its foot; it gets narrower upwards. */
  depth: number;
  rows: number;
  stones: Ramp;
}

export const wallForms: Record<string, WallForm> = {
  stone_wall: { length: 1.8, height: 0.95, depth: 0.5, rows: 4, stones: stone.grey },
  stone_wall_low: { length: 2.4, height: 0.9, depth: 0.5, rows: 4, stones: stone.sand },
};

/** Field stones without mortar: dark joints, and a row of flat stones on top. Pieces meet along x. */
export function dryWall(name: string, { length, height, depth, rows, stones }: WallForm): Part[] {
  const structure = new Structure({ stone_mauer: stones }, chance(name));
  const { chance: draw } = structure;
  const capM = 0.13;
  const top = height - capM;
  const halfAt = (y: number) => (depth / 2) * lerp(1, 0.78, y / height) - 0.035;
  for (const side of [1, -1]) {
    const face = (corners: readonly (readonly [x: number, y: number, out: number])[], shade: number) => {
      const places = corners.map(([x, y, out]): Point => [x, y, side * (halfAt(y) + out)]);
      structure.face("stone_mauer", side > 0 ? places : places.reverse(), shade);
    };
    const half = length / 2;
    face(
      [
        [-half, 0, 0],
        [half, 0, 0],
        [half, top, 0],
        [-half, top, 0],
      ],
      0.02,
    );
    // Height at which a row of stones begins. Lower rows are taller, and their waves go on in the next piece.
    const level = (row: number, x: number) => {
      if (row === 0) return 0;
      if (row === rows) return top;
      const waves =
        0.032 * Math.sin(2 * Math.PI * (x / length + 0.31 * row) * side) +
        0.018 * Math.sin(6 * Math.PI * (x / length + 0.17 * row));
      return top * ((1.2 * row) / rows - 0.2 * (row / rows) ** 2) + waves;
    };
    for (let row = 0; row < rows; row++) {
      const edges = [
        -half,
        ...Array.from(
          { length: 3 },
          (_, i) => -half + (length * (i + 1 + (row % 2 ? 0.25 : -0.2) + draw.between(-0.22, 0.22))) / 4,
        ),
        half,
      ];
      for (let i = 1; i < edges.length; i++) {
        const [from, to, out] = [edges[i - 1], edges[i], draw.between(0.01, 0.055)];
        // Joints are narrow between some stones and wide between others; none lies where two pieces meet.
        const joint = (isInner: boolean) => (isInner ? draw.between(0.004, 0.016) : 0);
        const corner = (x: number, way: number, above: boolean): [number, number, number] => {
          const at = x + way * joint(Math.abs(x) < half);
          return [
            at,
            level(above ? row + 1 : row, x) + (above ? -1 : 1) * draw.between(0.003, 0.012),
            above ? out - 0.01 : out,
          ];
        };
        face(
          [corner(from, 1, false), corner(to, -1, false), corner(to, -1, true), corner(from, 1, true)],
          draw.between(0.28, 0.74),
        );
      }
    }
  }
  for (const side of [1, -1]) {
    // Stones at both ends, which one sees where a wall ends.
    for (const [low, high, shade] of [
      [0, 0.3, 0.36],
      [0.31, 0.62, 0.56],
      [0.63, 1, 0.44],
    ]) {
      const end = [
        [low, 1],
        [low, -1],
        [high, -1],
        [high, 1],
      ].map(([share, way]): Point => [(side * length) / 2, share * top, way * (halfAt(share * top) + 0.02)]);
      structure.face("stone_mauer", side > 0 ? end : end.reverse(), shade);
    }
  }
  const caps = [-0.5, -0.36, -0.15, 0.02, 0.17, 0.37, 0.5].map((share) => share * length);
  for (let i = 1; i < caps.length; i++) {
    const [from, to] = [caps[i - 1], caps[i]];
    const size: Point = [to - from, capM - (i === 2 ? 0 : draw.between(0.01, 0.06)), depth * draw.between(0.8, 0.93)];
    structure.box("stone_mauer", size, [(from + to) / 2, top, draw.between(-0.015, 0.015)], {
      turned: [draw.between(-0.05, 0.05), 0, 0],
      shade: draw.between(0.36, 0.68),
      without: "-y",
    });
  }
  return structure.parts();
}

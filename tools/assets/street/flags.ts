import { metal } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { cross, minus, plus, type Point, times, unit } from "../kit/vectors";

/**
 * A cloth between two edges, seen from both sides; folds are lighter and darker. `at` and `shadeAt` take shares of its
 * length and height.
 */
function cloth<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  at: (along: number, up: number) => Point,
  [columns, rows]: readonly [number, number],
  shadeAt: (along: number, up: number) => number,
): void {
  for (let column = 0; column < columns; column++) {
    for (let row = 0; row < rows; row++) {
      const [left, right, low, high] = [column / columns, (column + 1) / columns, row / rows, (row + 1) / rows];
      const corners = [at(left, low), at(right, low), at(right, high), at(left, high)];
      const shade = shadeAt((left + right) / 2, (low + high) / 2);
      structure.face(material, corners, shade);
      // The back lies a little behind the front: in one plane, both would throw shadows on each other.
      structure.face(material, corners.map(([x, y, z]): Point => [x, y, z - 0.02]).reverse(), shade - 0.08);
    }
  }
}

/** A flagpole, as in front of a town hall, with a flag in light wind, towards +x. */
export function flagPole(name: string): Part[] {
  const structure = new Structure(
    {
      lack_mast: [0x85888a, 0xd5d7d6, 0xf4f5f4] as Ramp,
      gold_kugel: [0x6a4b14, 0xc79a3a, 0xf2d486] as Ramp,
      fahne: [0x5e1712, 0xb4372b, 0xd9675a] as Ramp,
      fundament: [0x4a463f, 0x8f8a80, 0xb4afa4] as Ramp,
    },
    chance(name),
  );
  const height = 7.13;
  pole(structure, "lack_mast", [0, 0.1, 0], [0, height - 0.14, 0], 0.06, 0.032, 8, 0.5);
  turned(
    structure,
    "gold_kugel",
    [
      [0.001, 0],
      [0.05, 0.025],
      [0.07, 0.07],
      [0.05, 0.115],
      [0.001, 0.14],
    ],
    [0, height - 0.14, 0],
    8,
    0.5,
  );
  turned(
    structure,
    "fundament",
    [
      [0.17, 0],
      [0.17, 0.1],
      [0.09, 0.13],
      [0.001, 0.13],
    ],
    [0, 0, 0],
    8,
    0.42,
  );
  pole(structure, "lack_mast", [0.075, 1.15, 0], [0.05, height - 0.2, 0], 0.006, 0.006, 3, 0.2);
  structure.box("lack_mast", [0.05, 0.12, 0.03], [0.065, 1.1, 0], { shade: 0.2 });
  const wave = (along: number, up: number) => Math.sin(7.5 * along + 1.4 * up) * 0.13 * along ** 0.6;
  cloth(
    structure,
    "fahne",
    (along, up) => [
      0.05 + 1.5 * along - 0.05 * along * (1 - up),
      height - 1.32 + 1.08 * up - 0.17 * along ** 1.6,
      wave(along, up),
    ],
    [14, 2],
    (along) => 0.5 - 0.26 * Math.cos(7.5 * along + 0.7) * along ** 0.3,
  );
  return structure.parts();
}

/** A feather flag on a bent rod that marks start and finish, with the same chequers as the arch over the road. */
export function featherFlag(name: string): Part[] {
  const structure = new Structure(
    {
      stoff_fahne: [0x7c2413, 0xe2502c, 0xf58a62] as Ramp,
      stoff_weiss: [0xa5a29a, 0xf0eee8, 0xffffff] as Ramp,
      stoff_schwarz: [0x0c0d0f, 0x202226, 0x3c3f45] as Ramp,
      metall_rute: metal.iron,
      metall_fuss: metal.zinc,
    },
    chance(name),
  );
  const height = 3.62;
  // The rod runs straight up, then over in an arc.
  const rod = (up: number): Point => {
    const bend = Math.max(0, (up - 0.62) / 0.38);
    return [-0.31 + 0.05 * up + 0.72 * bend ** 2.2, 0.08 + ((height - 0.1) * (up - 0.09 * bend ** 3)) / 0.91, 0];
  };
  const places = [0, 0.66, 0.74, 0.81, 0.87, 0.915, 0.96, 1].map(rod);
  for (let i = 1; i < places.length; i++)
    pole(structure, "metall_rute", places[i - 1], places[i], 0.018 - 0.0016 * i, 0.0164 - 0.0016 * i, 3, 0.5);
  const foot = 0.14;
  /** A place on the cloth: `along` runs from the rod to the edge that hangs down from its tip. */
  const at = (along: number, up: number): Point => {
    const [x, y] = rod(foot + (1 - foot) * up);
    return [x + (0.455 - x) * along, y, 0.075 * Math.sin(4.6 * up + 1) * along];
  };
  const normalAt = (along: number, up: number): Point => {
    const across = minus(at(along + 0.05, Math.min(up, 0.9)), at(along - 0.05, Math.min(up, 0.9)));
    return unit(cross(across, minus(at(along, Math.min(up + 0.03, 0.93)), at(along, Math.min(up, 0.9) - 0.03))));
  };
  /**
   * Prints a shape on one side of the cloth. Both sides lie a little apart, or they would throw shadows on each other.
   */
  const print = (
    material: "stoff_fahne" | "stoff_weiss" | "stoff_schwarz",
    corners: readonly (readonly [along: number, up: number])[],
    side: number,
    raisedM = 0,
  ) => {
    // Both sides are cut into triangles along the same diagonal, or the wind's bend would push one through the other.
    const [first, ...others] = corners;
    const ordered = side > 0 ? corners : [first, ...others.toReversed()];
    const places = ordered.map(([along, up]): Point => plus(at(along, up), [0, 0, side * (0.008 + raisedM)]));
    structure.face(
      material,
      places,
      0.5,
      ordered.map(([along, up]) => times(normalAt(along, up), side)),
    );
  };
  const band = [0.045, 0.115] as const;
  const rows = [0, ...band, 0.25, 0.4, 0.52, 0.605, 0.686, 0.756, 0.814, 0.866, 0.913, 0.957, 1];
  for (const side of [1, -1]) {
    for (const [row, low] of rows.slice(0, -1).entries()) {
      const high = rows[row + 1];
      print(
        row === 1 ? "stoff_weiss" : "stoff_fahne",
        [
          [0, low],
          [1, low],
          [1, high],
          [0, high],
        ],
        side,
      );
    }
    const middle = (band[0] + band[1]) / 2;
    for (let i = 0; i < 8; i++) {
      const [low, high] = i % 2 ? [band[0], middle] : [middle, band[1]];
      print(
        "stoff_schwarz",
        [
          [i / 8, low],
          [(i + 1) / 8, low],
          [(i + 1) / 8, high],
          [i / 8, high],
        ],
        side,
        0.004,
      );
    }
  }
  for (const turn of [0.8, -0.75])
    structure.box("metall_fuss", [0.6, 0.025, 0.05], [-0.31, 0, 0], {
      turned: [0, turn, 0],
      shade: 0.5,
      without: "-y",
    });
  structure.box("metall_fuss", [0.05, 0.14, 0.05], [-0.31, 0, 0], { shade: 0.45, without: "-y" });
  return structure.parts();
}

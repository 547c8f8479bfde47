import type { Structure } from "../kit/building/structure";
import { pole, ring, turned } from "../kit/building/turned";
import { placed } from "../kit/mesh";
import { cross, minus, mixed, type Point, times, unit } from "../kit/vectors";
import type { Hull } from "./hull";

/** A bench or a beam from side to side. */
export function thwart<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  hull: Hull,
  along: number,
  y: number,
  deep = 0.22,
): void {
  const [half] = hull.at(along, y, 1, 0.05);
  structure.box(material, [2 * half, 0.035, deep], [0, y, hull.z(along)], {
    shade: structure.chance.between(0.5, 0.62),
    without: "+x-x",
  });
}

/** An oar or a paddle, with a blade at its end. */
export function oar<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  from: Point,
  to: Point,
  blade = { length: 0.5, width: 0.13 },
): void {
  pole(structure, material, from, to, 0.021, 0.019, 4, 0.55);
  const [dx, dy, dz] = to.map((value, axis) => value - from[axis]);
  const length = Math.hypot(dx, dy, dz);
  structure.within(placed({ at: to, turned: [-Math.asin(dy / length), Math.atan2(dx, dz), 0] }), () => {
    const { length: long, width } = blade;
    const half = width / 2;
    const outline: Point[] = [
      [-0.02, 0.004, -0.04],
      [-half, 0.004, long * 0.45],
      [-half, 0.004, long],
      [half, 0.004, long],
      [half, 0.004, long * 0.45],
      [0.02, 0.004, -0.04],
    ];
    structure.face(material, outline, 0.72);
    structure.face(material, outline.map(([x, y, z]): Point => [x, y - 0.012, z]).reverse(), 0.4);
  });
}

export function rope<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  [x, y, z]: Point,
  radius: number,
): void {
  ring(structure, material, [x, y + 0.03, z], radius, 0.032, { round: 9, shade: 0.45 });
  ring(structure, material, [x + 0.02, y + 0.08, z - 0.01], radius * 0.82, 0.032, { round: 8, shade: 0.6 });
}

/** Builds a fender, which hangs beside the hull so that it doesn't rub at the jetty. */
export function fender<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  hull: Hull,
  along: number,
  side: number,
  length = 0.4,
): void {
  const [x, y, z] = hull.at(along, hull.edge(along) - 0.12 - length / 2, side);
  turned(
    structure,
    material,
    [
      [0.001, 0],
      [0.07, 0.05],
      [0.07, length - 0.05],
      [0.001, length],
    ],
    [x + side * 0.075, y - length / 2, z],
    6,
    0.5,
  );
}

interface SailForm {
  /** Lower front, lower back, upper back and upper front corner. */
  corners: readonly [Point, Point, Point, Point];
  /** How far the wind pushes the sail out along x. */
  belly: number;
  rows: number;
  columns: number;
}

/** Builds a sail in the wind, sewn of level strips. It is shaded smoothly, and only the seams are darker. */
export function sail<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { corners: [tack, clew, peak, throat], belly, rows, columns }: SailForm,
): void {
  const at = (across: number, up: number): Point => {
    const [x, y, z] = mixed(mixed(tack, throat, up), mixed(clew, peak, up), across);
    return [x + belly * Math.sin(Math.PI * across ** 0.75) * Math.sin(Math.PI * (0.12 + 0.86 * up)), y, z];
  };
  const outwards = (across: number, up: number): Point => {
    const step = 0.05;
    // At the upper corner both edges may meet, and no direction could be found: it is taken from a little below.
    const inside = Math.min(up, 0.9);
    return unit(
      cross(
        minus(at(across + step, inside), at(Math.max(0, across - step), inside)),
        minus(at(across, inside + step), at(across, inside - step)),
      ),
    );
  };
  // Half the height of a seam, as a share of the sail's. Simple forms have none: from afar nobody sees a seam.
  const seam = columns > 1 ? 0.007 : 0;
  const edges = Array.from({ length: rows - 1 }, (_, i) => (i + 1) / rows).flatMap((up, i) =>
    seam && i % 2 ? [up - seam, up + seam] : [up],
  );
  const strips = [0, ...edges, 1];
  for (let row = 1; row < strips.length; row++) {
    const [low, high] = [strips[row - 1], strips[row]];
    // Cloth is light because the sun shines through it; seams are darker.
    const light = high - low < 3 * seam ? 0.6 : 0.86;
    for (let column = 0; column < columns; column++) {
      const [from, to] = [column / columns, (column + 1) / columns];
      const corners = [
        [from, low],
        [to, low],
        [to, high],
        [from, high],
      ] as const;
      const normals = corners.map(([across, up]) => outwards(across, up));
      // Both sides of the cloth lie a little apart, or each would throw its shadow on the other.
      const beside = (x: number) =>
        corners.map(([across, up]): Point => {
          const [atX, y, z] = at(across, up);
          return [atX + x, y, z];
        });
      structure.face(material, beside(0.02), light, normals);
      structure.face(
        material,
        beside(-0.02).reverse(),
        light - 0.04,
        normals.map((normal) => times(normal, -1)).reverse(),
      );
    }
  }
}

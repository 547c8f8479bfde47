import { lerp, smoothStep } from "../../../../src/core/easing";
import type { Point } from "../vectors";
import type { Structure } from "./structure";

export interface RoofForm<Material extends string> {
  tiles: Material;
  /** Rafters, barge boards and the underside. */
  wood: Material;
  gutter?: Material;
  /** Of the walls below: across the ridge and along it, which is z. */
  width: number;
  length: number;
  /** Upper edge of the walls, and the ridge above it. */
  wallTop: number;
  rise: number;
  /** How far it reaches beyond the walls, at the eaves and at the gables. */
  eaves?: number;
  verge?: number;
  /** How far the ridge has sunk in the middle. */
  sag?: number;
  rows?: number;
  columns?: number;
}

/** Rafters and laths lie on the walls. */
const layersM = 0.1;

/** Where the surface of a roof lies: `share` 0 at the ridge, 1 at the eaves; `side` 1 to +x. */
export function roofSurface({ width, length, wallTop, rise, eaves = 0.5, sag = 0.08 }: RoofForm<string>) {
  const half = width / 2 + eaves;
  const drop = rise * half / (width / 2);
  return (side: number, share: number, z: number, up = 0): Point => {
    // Gable walls carry it, so it sinks only between them.
    const free = 1 - Math.min(1, (2 * z / length) ** 2);
    const sunk = free * sag * (1 - 0.6 * share + 0.5 * Math.sin(Math.PI * share) * (1 + 0.5 * Math.sin(3 * z + side)));
    // Rafters end in wedges, which lift the lowest rows a little.
    const kick = 0.16 * smoothStep(0.72, 1, share);
    return [side * half * share, wallTop + rise + layersM - drop * share - sunk + kick + up, z];
  };
}

/** A gable roof with its ridge along z: rows of tiles that lie on each other, rafters below the eaves, barge boards and ridge tiles. */
export function gableRoof<Material extends string>(structure: Structure<Material>, form: RoofForm<Material>): void {
  const { tiles, wood, gutter, length, verge = 0.4, rows = 10, columns = 8 } = form;
  const at = roofSurface(form);
  const end = length / 2 + verge;
  const column = (i: number) => lerp(-end, end, i / columns);
  const thickness = 0.16;
  for (const side of [-1, 1]) {
    const quad = (material: Material, a: Point, b: Point, c: Point, d: Point, shade: number) => structure.face(material, side > 0 ? [a, d, c, b] : [a, b, c, d], shade);
    const stain = Array.from({ length: columns }, () => structure.chance.between(-0.07, 0.07));
    for (let row = 0; row < rows; row++) {
      const [top, low] = [row / rows, (row + 1) / rows];
      for (let i = 0; i < columns; i++) {
        const [from, to] = [column(i), column(i + 1)];
        // Here and there somebody has laid new tiles.
        const shade = 0.5 + stain[i] * (row / rows) + structure.chance.between(-0.09, 0.09) + (structure.chance() < 0.05 ? 0.14 : 0);
        quad(tiles, at(side, top, to), at(side, top, from), at(side, low, from, 0.05), at(side, low, to, 0.05), shade);
        quad(tiles, at(side, low, to, 0.05), at(side, low, from, 0.05), at(side, low, from, -0.01), at(side, low, to, -0.01), 0.12);
      }
    }
    const boards = Math.min(4, columns);
    for (let i = 0; i < boards; i++) {
      const [from, to] = [i, i + 1].map((part) => lerp(-end, end, part / boards));
      quad(wood, at(side, 0, from, -thickness), at(side, 0, to, -thickness), at(side, 1, to, -thickness), at(side, 1, from, -thickness), 0.3);
      quad(wood, at(side, 1, to), at(side, 1, from), at(side, 1, from, -thickness), at(side, 1, to, -thickness), 0.4);
    }
    for (const gable of [-1, 1]) {
      for (const [from, to] of [[0, 0.5], [0.5, 1]]) {
        const z = gable * (end + 0.02);
        const corners = [at(side, from, z, 0.06), at(side, to, z, 0.06), at(side, to, z, -0.24), at(side, from, z, -0.24)];
        structure.face(wood, side * gable > 0 ? corners.reverse() : corners, 0.46);
      }
    }
    if (gutter) {
      const [x, y] = at(side, 1, 0);
      structure.box(gutter, [0.12, 0.1, 2 * end], [x + side * 0.06, y - 0.1, 0], { without: "-y" });
    }
  }
  for (let i = 0; i < columns; i++) {
    const [from, to] = [column(i), column(i + 1)];
    const shade = structure.chance.between(0.4, 0.62);
    const [a, b] = [at(1, 0, from, 0.12), at(1, 0, to, 0.12)];
    const [wide, low] = [0.16, 0.2];
    structure.face(tiles, [a, [wide, a[1] - low, from], [wide, b[1] - low, to], b].reverse() as Point[], shade);
    structure.face(tiles, [a, [-wide, a[1] - low, from], [-wide, b[1] - low, to], b] as Point[], shade);
  }
}

/** Stones keep the shingles down in a storm. */
export function roofStones<Material extends string>(structure: Structure<Material>, stone: Material, roof: RoofForm<Material>, rows: readonly number[] = [0.42, 0.84]): void {
  const at = roofSurface(roof);
  for (const side of [-1, 1]) {
    for (const share of rows) {
      for (const z of [-0.36, -0.1, 0.14, 0.38]) {
        const size = structure.chance.between(0.2, 0.32);
        structure.box(stone, [size, 0.6 * size, 1.2 * size], at(side, share, (z + structure.chance.between(-0.05, 0.05)) * roof.length, 0.02), { turned: [0, structure.chance.between(-0.3, 0.3), -side * 0.6], shade: structure.chance.between(0.4, 0.7), without: "-y" });
      }
    }
  }
}

interface ChimneyForm<Material extends string> {
  brick: Material;
  cap: Material;
  /** Where it leaves the roof, and its top. */
  at: Point;
  top: number;
  width?: number;
}

/** A chimney that is used: soot below its cap. */
export function chimney<Material extends string>(structure: Structure<Material>, { brick, cap, at: [x, y, z], top, width = 0.55 }: ChimneyForm<Material>): void {
  const height = top - 0.14 - y;
  structure.box(brick, [width, height - 0.35, width], [x, y, z], { shade: 0.48, without: "-y+y" });
  structure.box(brick, [width, 0.35, width], [x, y + height - 0.35, z], { shade: 0.2, without: "-y+y" });
  structure.box(cap, [width + 0.14, 0.07, width + 0.14], [x, top - 0.14, z], { shade: 0.45 });
  structure.box(cap, [width * 0.5, 0.07, width * 0.5], [x, top - 0.07, z], { shade: 0.1, without: "-y" });
}

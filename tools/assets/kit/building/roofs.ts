import { lerp, smoothStep } from "../../../../src/core/easing";
import type { Point } from "../vectors";
import type { Structure } from "./structure";

export interface RoofForm<Material extends string> {
  tiles: Material;
  /** Rafters, barge boards and the underside. */
  wood: Material;
  gutter?: Material;
  /** Size of the walls below: across the ridge, and along it. The ridge runs along z. */
  width: number;
  length: number;
  /** Height of the walls' upper edge, and of the ridge above it. */
  wallTop: number;
  rise: number;
  /** How far the roof reaches beyond the walls, at the eaves and at the gables. */
  eaves?: number;
  verge?: number;
  /** How far the ridge has sunk in the middle. */
  sag?: number;
  rows?: number;
  columns?: number;
  /**
   * Share of the slope, from the ridge down, on which the roof slopes towards the gables, too: a half hip. 0 for plain
   * gables.
   */
  hip?: number;
  /** Thickness of the snow on the roof. */
  snowM?: number;
}

/** How far rafters and laths lift the surface of a roof above its walls, in metres. */
const layersM = 0.1;

/** Share of the slope from which it gets flatter towards the eaves. */
const kickFrom = 0.72;

/**
 * Returns a function for points on a roof's surface: `share` is 0 at the ridge and 1 at the eaves, `side` is 1 towards
 * +x.
 */
export function roofSurface({ width, length, wallTop, rise, eaves = 0.5, sag = 0.08 }: RoofForm<string>) {
  const half = width / 2 + eaves;
  const drop = (rise * half) / (width / 2);
  return (side: number, share: number, z: number, up = 0): Point => {
    // Gable walls carry the roof, so it sinks only between them.
    const free = 1 - Math.min(1, ((2 * z) / length) ** 2);
    const sunk = free * sag * (1 - 0.6 * share + 0.5 * Math.sin(Math.PI * share) * (1 + 0.5 * Math.sin(3 * z + side)));
    // Rafters end in wedges, which lift the lowest rows a little.
    const kick = 0.16 * smoothStep(kickFrom, 1, share);
    return [side * half * share, wallTop + rise + layersM - drop * share - sunk + kick + up, z];
  };
}

/** How far a half hip reaches in from the end of the ridge: it is as steep as the other slopes. */
const hipRun = ({ width, eaves = 0.5, hip = 0 }: RoofForm<string>) => (width / 2 + eaves) * hip;

/**
 * Returns how far down the slope a row of tiles begins, 0 to 1. One row ends where the half hips end, or a gap would
 * stay beside them.
 */
function rowEdge({ rows = 10, hip = 0 }: RoofForm<string>, row: number): number {
  const above = hipRows(rows, hip);
  return row <= above ? (hip * row) / Math.max(1, above) : lerp(hip, 1, (row - above) / (rows - above));
}

const hipRows = (rows: number, hip: number) => (hip > 0 ? Math.max(1, Math.round(rows * hip)) : 0);

/** How high a gable wall may rise below its half hip. */
export function hipCut(form: RoofForm<string>): number | undefined {
  const { width, rise, verge = 0.4, hip } = form;
  if (!hip) return undefined;
  const steep = rise / (width / 2);
  return rise - steep * hipRun(form) + steep * verge - 0.1;
}

/**
 * A gable roof with its ridge along z: rows of tiles that lie on each other, rafters below the eaves, barge boards and
 * ridge tiles.
 */
export function gableRoof<Material extends string>(structure: Structure<Material>, form: RoofForm<Material>): void {
  const { tiles, wood, gutter, length, verge = 0.4, rows = 10, columns = 8, hip = 0, snowM = 0 } = form;
  const at = roofSurface(form);
  const end = length / 2 + verge;
  const endAt = (share: number) => (share < hip ? end - hipRun(form) * (1 - share / hip) : end);
  // How much tiles differ in shade, and the shade of their lower edges. Shingles weather one by one. Tiles are small:
  // from the road, a roof of them has one colour with fine lines.
  const [patchy, edgeShade] = snowM > 0 ? [0.03, 0.35] : /ziegel|schiefer/.test(tiles) ? [0.025, 0.42] : [0.07, 0.26];
  // Small roofs have thin rafters.
  const [thickness, bargeM] = form.width < 5 ? [0.1, 0.13] : [0.16, 0.24];
  const [over, under] = [0.035 + snowM, -0.01];
  // Rafters and barge boards bend where the tiles do, or they would break through them.
  const folds =
    rows > 2 ? [hip, Math.max(kickFrom, (1 + hip) / 2), 1] : rows === 2 && hip === 0 ? [0, 0.5, 1] : [hip, 1];
  const slopes = folds.slice(1).map((low, i) => [folds[i], low] as const);
  for (const side of [-1, 1]) {
    const quad = (material: Material, a: Point, b: Point, c: Point, d: Point, shade: number) =>
      structure.face(material, side > 0 ? [a, d, c, b] : [a, b, c, d], shade);
    for (let row = 0; row < rows; row++) {
      const [top, low] = [rowEdge(form, row), rowEdge(form, row + 1)];
      // Every row bends at the same places as the next one: otherwise the shadow below its edge gets wide here and
      // narrow there.
      for (let i = 0; i < columns; i++) {
        const [topFrom, topTo, lowFrom, lowTo] = [top, low].flatMap((share) =>
          [i, i + 1].map((edge) => lerp(-endAt(share), endAt(share), edge / columns)),
        );
        const shade = 0.5 + structure.chance.between(-patchy, patchy);
        quad(
          tiles,
          at(side, top, topTo, snowM),
          at(side, top, topFrom, snowM),
          at(side, low, lowFrom, over),
          at(side, low, lowTo, over),
          shade,
        );
        quad(
          tiles,
          at(side, low, lowTo, over),
          at(side, low, lowFrom, over),
          at(side, low, lowFrom, under),
          at(side, low, lowTo, under),
          edgeShade,
        );
      }
    }
    const boards = Math.min(4, columns);
    for (let i = 0; i < boards; i++) {
      const [from, to] = [i, i + 1].map((part) => lerp(-end, end, part / boards));
      for (const [high, low] of slopes) {
        quad(
          wood,
          at(side, high, from, -thickness),
          at(side, high, to, -thickness),
          at(side, low, to, -thickness),
          at(side, low, from, -thickness),
          0.3,
        );
      }
      quad(wood, at(side, 1, to), at(side, 1, from), at(side, 1, from, -thickness), at(side, 1, to, -thickness), 0.4);
    }
    for (const gable of [-1, 1]) {
      for (const [from, to] of slopes) {
        const z = gable * (end + 0.02);
        const band = (material: Material, high: number, low: number, shade: number) => {
          const corners = [
            at(side, from, z, high),
            at(side, to, z, high),
            at(side, to, z, low),
            at(side, from, z, low),
          ];
          structure.face(material, side * gable > 0 ? corners.reverse() : corners, shade);
        };
        band(wood, 0.06, -bargeM, 0.46);
        if (snowM > 0) band(tiles, over, 0.06, 0.42);
      }
    }
    if (gutter) {
      const [x, y] = at(side, 1, 0);
      structure.box(gutter, [0.12, 0.1, 2 * end], [x + side * 0.06, y - 0.1, 0], { without: "-y" });
    }
  }
  if (hip > 0) for (const gable of [-1, 1]) halfHip(structure, form, gable);
  const ridge = endAt(0);
  for (let i = 0; i < columns; i++) {
    const [from, to] = [i, i + 1].map((part) => lerp(-ridge, ridge, part / columns));
    const shade = structure.chance.between(0.46, 0.58);
    const [a, b] = [at(1, 0, from, 0.12 + snowM), at(1, 0, to, 0.12 + snowM)];
    const wide = 0.16;
    // Ridge tiles reach down to the tiles below them, or one would see the sky in between.
    const low = Math.max(0.2, 0.15 + (wide * form.rise) / (form.width / 2));
    structure.face(tiles, [a, [wide, a[1] - low, from], [wide, b[1] - low, to], b].reverse() as Point[], shade);
    structure.face(tiles, [a, [-wide, a[1] - low, from], [-wide, b[1] - low, to], b] as Point[], shade);
  }
}

/** Builds the half hip: the slope above a gable, with the tiles that cover its edges. */
function halfHip<Material extends string>(
  structure: Structure<Material>,
  form: RoofForm<Material>,
  gable: number,
): void {
  const { tiles, wood, length, verge = 0.4, rows = 10, hip = 0 } = form;
  const at = roofSurface(form);
  const end = length / 2 + verge;
  const place = (share: number, across: number, up = 0): Point => {
    const z = gable * (end - hipRun(form) * (1 - share / hip));
    const [[left, y], [right]] = [at(-1, share, z, up), at(1, share, z, up)];
    return [lerp(left, right, across), y, z];
  };
  const face = (material: Material, corners: Point[], shade: number) =>
    structure.face(material, gable > 0 ? corners : corners.reverse(), shade);
  const [count, columns] = [hipRows(rows, hip), rows > 2 ? 3 : 1];
  for (let row = 0; row < count; row++) {
    const [top, low] = [(hip * row) / count, (hip * (row + 1)) / count];
    for (let i = 0; i < columns; i++) {
      const [from, to] = [i / columns, (i + 1) / columns];
      face(
        tiles,
        [place(low, from, 0.035), place(low, to, 0.035), place(top, to), place(top, from)],
        0.5 + structure.chance.between(-0.03, 0.03),
      );
    }
    face(tiles, [place(low, 0, -0.01), place(low, 1, -0.01), place(low, 1, 0.035), place(low, 0, 0.035)], 0.36);
  }
  face(wood, [place(hip, 0, -0.2), place(hip, 1, -0.2), place(hip, 1), place(hip, 0)], 0.42);
  const inwards = ([x, y, z]: Point): Point => [x, y, z - gable * verge];
  face(
    wood,
    [inwards(place(hip, 0, -0.2)), inwards(place(hip, 1, -0.2)), place(hip, 1, -0.2), place(hip, 0, -0.2)],
    0.15,
  );
  if (rows < 3) return;
  for (const side of [0, 1]) {
    const inner = (share: number, by: number, up: number): Point => {
      const [x, y, z] = place(share, side, up);
      return [x + (side ? -by : by), y, z];
    };
    const strip = [place(hip, side, 0.1), inner(hip, 0.24, 0.03), inner(0, 0.1, 0.06), place(0, side, 0.13)];
    face(tiles, side ? strip.reverse() : strip, 0.42);
  }
}

/** Lays stones on a roof, which keep the shingles down in a storm. */
export function roofStones<Material extends string>(
  structure: Structure<Material>,
  stone: Material,
  roof: RoofForm<Material>,
  rows: readonly number[] = [0.42, 0.84],
): void {
  const surface = roofSurface(roof);
  for (const side of [-1, 1]) {
    for (const share of rows) {
      for (const z of [-0.36, -0.1, 0.14, 0.38]) {
        const size = structure.chance.between(0.2, 0.32);
        const at = surface(side, share, (z + structure.chance.between(-0.05, 0.05)) * roof.length, 0.02);
        structure.box(stone, [size, 0.6 * size, 1.2 * size], at, {
          turned: [0, structure.chance.between(-0.3, 0.3), -side * 0.6],
          shade: structure.chance.between(0.4, 0.7),
          without: "-y",
        });
      }
    }
  }
}

interface ChimneyForm<Material extends string> {
  stone: Material;
  /** Where the chimney leaves the roof, and the height of its top. */
  at: Point;
  top: number;
  width?: number;
}

/** A chimney that is used: soot below its cap. */
export function chimney<Material extends string>(
  structure: Structure<Material>,
  { stone, at: [x, y, z], top, width = 0.55 }: ChimneyForm<Material>,
): void {
  const height = top - 0.14 - y;
  structure.box(stone, [width, height - 0.35, width], [x, y, z], { shade: 0.48, without: "-y+y" });
  structure.box(stone, [width, 0.35, width], [x, y + height - 0.35, z], { shade: 0.2, without: "-y+y" });
  structure.box(stone, [width + 0.14, 0.07, width + 0.14], [x, top - 0.14, z], { shade: 0.45 });
  structure.box(stone, [width * 0.5, 0.07, width * 0.5], [x, top - 0.07, z], { shade: 0.1, without: "-y" });
}

import type { Point } from "../../../mesh/polygons";
import type { StoneCellSpec } from "../../stone/stoneCells";
import type { StoneMeshBuilder, Tile } from "../../stone/stoneMeshBuilder";

/** One row of a landmark's `path`. */
export type PathRow = readonly number[];
/** Returns where a line beside a path passes one of the path's rows. */
export type PathLine = (row: PathRow) => Point;

/** `lat` metres to the right of the road and `up` above it. */
export const besidePath =
  (lat: number, up: number): PathLine =>
  ([x, y, height, dirX, dirZ]) => [x - dirZ * lat, height + up, y + dirX * lat];

const between = (a: Point, b: Point): number => Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);

/** How much of the daylight reaches the lower and the upper line at a row of the path. */
export type BandDaylight = (row: number) => readonly [lower: number, upper: number];

/**
 * A surface between two lines along a path, which looks away from a third. Its courses follow the upper line and run on
 * from row to row.
 */
export function bandAlong(
  b: StoneMeshBuilder,
  path: readonly PathRow[],
  lower: PathLine,
  upper: PathLine,
  within: PathLine,
  colour: number,
  { cell, su, sv }: StoneCellSpec,
  daylightAt?: BandDaylight,
): void {
  const own = b.varyColor(colour, 0.03);
  let from = 0;
  for (let i = 1; i < path.length; i++) {
    const [before, row] = [path[i - 1], path[i]];
    const [a, c, d, e] = [lower(before), lower(row), upper(row), upper(before)];
    const to = from + between(d, e) / su;
    const uvs: Tile[] = [
      [from, -between(a, e) / sv],
      [to, -between(c, d) / sv],
      [to, 0],
      [from, 0],
    ];
    const [last, here] = [i - 1, i].map((at) => daylightAt?.(at) ?? [1, 1]);
    b.poly(
      [a, c, d, e],
      own,
      { cell, su, sv, anchor: a },
      { inside: within(row), uvs, daylight: [last[0], here[0], here[1], last[1]], vary: 0 },
    );
    from = to;
  }
}

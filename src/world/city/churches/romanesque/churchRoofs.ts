import type { Point } from "../../../mesh/polygons";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import { type ChurchContext, type Ends, plain, slateColour, slates } from "./churchContext";

const crossColour = 0x6a5a3a;

export function gableRoof(
  { b, wall }: ChurchContext,
  x0: number,
  x1: number,
  z0: number,
  z1: number,
  y: number,
  rise: number,
  alongX: boolean,
  hasEnds = true,
): void {
  const ends = { color: wall, tile: stoneCellSpec("ROMBAND", 6, 7.2, [x0, y - 6, z0]) };
  b.gable(x0, x1, z0, z1, y, rise, alongX, slateColour, slates, hasEnds ? ends : undefined);
}

/** Roof that leans from an aisle's outer wall against the nave. */
export function aisleRoof(
  { b, wall }: ChurchContext,
  [x0, x1]: Ends,
  outer: readonly [z: number, y: number],
  inner: readonly [z: number, y: number],
): void {
  const [[oz, oy], [iz, iy]] = [outer, inner];
  b.poly(
    [
      [x0, oy, oz],
      [x1, oy, oz],
      [x1, iy, iz],
      [x0, iy, iz],
    ],
    slateColour,
    slates,
    { inside: [(x0 + x1) / 2, 0, iz] },
  );
  for (const x of [x0, x1]) {
    b.poly(
      [
        [x, oy, oz],
        [x, iy, iz],
        [x, oy, iz],
      ],
      wall,
      stoneCellSpec("ROMBAND", 4, 4.8),
      { inside: [(x0 + x1) / 2, oy, iz] },
    );
  }
}

export function churchCross({ b, hi }: ChurchContext, [x, y, z]: Point, size: number): void {
  if (!hi) return;
  b.beam([x, y, z], [x, y + size, z], 0.08 * size, 0.08 * size, crossColour, plain, true);
  const bar = y + 0.68 * size;
  b.beam([x, bar, z - 0.3 * size], [x, bar, z + 0.3 * size], 0.07 * size, 0.07 * size, crossColour, plain, true);
}

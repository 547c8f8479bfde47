import type { BoxSide } from "../../../mesh/solids";
import { type StoneCell, stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint, StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";
import { type ChurchContext, plain } from "./churchContext";

/** Picture on a wall, and the metres that one window or panel of it takes across and up. */
export type WallCell = readonly [cell: StoneCell, across: number, up: number];

/** A wall that looks away from `inside`. Its windows count from its first point and from `anchorY`. */
export function wallPanel(
  b: StoneMeshBuilder,
  p0: GroundPoint,
  p1: GroundPoint,
  y0: number,
  y1: number,
  inside: GroundPoint,
  colour: number,
  [cell, across, up]: WallCell,
  anchorY = y0,
): void {
  b.walls([p0, p1], y0, y1, colour, stoneCellSpec(cell, across, up, [p0[0], anchorY, p0[1]]), inside);
}

/** Four walls around a rectangle. */
export function boxWalls(
  { b, wall }: ChurchContext,
  x0: number,
  x1: number,
  z0: number,
  z1: number,
  y0: number,
  y1: number,
  cell: WallCell,
  skip: readonly BoxSide[] = [],
): void {
  const own = b.varyColor(wall, 0.04);
  const inside: GroundPoint = [(x0 + x1) / 2, (z0 + z1) / 2];
  const walls: readonly (readonly [BoxSide, GroundPoint, GroundPoint])[] = [
    ["-z", [x0, z0], [x1, z0]],
    ["+z", [x0, z1], [x1, z1]],
    ["-x", [x0, z0], [x0, z1]],
    ["+x", [x1, z0], [x1, z1]],
  ];
  for (const [side, p0, p1] of walls) if (!skip.includes(side)) wallPanel(b, p0, p1, y0, y1, inside, own, cell);
}

/** A ledge below an eave. */
export function cornice(
  { b, hi, trim }: ChurchContext,
  x0: number,
  x1: number,
  z0: number,
  z1: number,
  y: number,
): void {
  const outM = 0.35;
  if (hi) b.box(x0 - outM, y - 0.45, z0 - outM, x1 + outM, y, z1 + outM, trim, plain, { vary: 0 });
}

import type { Point } from "../../mesh/polygons";

/**
 * The surfaces that masonry can wear, by their place in a sheet of four columns. A sixth row isn't possible: geometries
 * keep places as shares up to 1, which the fifth row has.
 */
export const stoneCells = {
  STONE: [0, 0],
  LANCET2: [1, 0],
  LANCET4: [2, 0],
  BLIND: [3, 0],
  ROOF: [0, 1],
  PAVE: [1, 1],
  PORTAL: [2, 1],
  BELFRY: [3, 1],
  ROMWIN: [0, 2],
  ROMBAND: [1, 2],
  ZWERG: [2, 2],
  ROMTOWER: [3, 2],
  PLAIN: [0, 3],
  ROSE: [1, 3],
  PLINTH: [2, 3],
  SLATE: [3, 3],
  /** Natural rock, without joints. Four metres wide, it is as large as in its photo. */
  ROCK: [0, 4],
  /** The masonry of the road's own walls, for what riders pass at arm's length. Its photo is two metres wide. */
  RUBBLE: [1, 4],
} as const satisfies Record<string, readonly [column: number, row: number]>;

export type StoneCell = keyof typeof stoneCells;
export const stoneCellNames = Object.keys(stoneCells) as readonly StoneCell[];

/** Cells whose top and foot differ: nothing of one may show at the other, however far away. */
export const pictureCells: readonly StoneCell[] = [
  "LANCET2",
  "LANCET4",
  "BLIND",
  "PORTAL",
  "BELFRY",
  "ROMWIN",
  "ROMBAND",
  "ZWERG",
  "ROMTOWER",
  "ROSE",
  "PLINTH",
];

/** How a face wears a surface: metres that one repeat covers across and up, counted from an anchor. */
export interface StoneCellSpec {
  readonly cell: StoneCell;
  readonly su: number;
  readonly sv: number;
  readonly anchor: Point;
}

export const stoneCellSpec = (cell: StoneCell, su: number, sv = su, anchor: Point = [0, 0, 0]): StoneCellSpec => ({
  cell,
  su,
  sv,
  anchor,
});

/** Where a cell begins on the sheet, which is 1 wide. Shaders tell the cells apart by it. */
export const cellOrigin = (cell: StoneCell): [u: number, v: number] => [
  stoneCells[cell][0] / 4,
  stoneCells[cell][1] / 4,
];

import type { FacadeCell } from "../atlas/facadeCells";

/** A set of cells, one bit each. */
export function bitsOf(...cells: readonly FacadeCell[]): number {
  return cells.reduce<number>((bits, cell) => bits | (1 << cell), 0);
}

/** GLSL: whether the `cell` at hand is one of a set. */
export const isOneOf = (cells: number): string => `( ( ${cells} >> cell & 1 ) == 1 )`;

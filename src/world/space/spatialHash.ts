import type { Box } from "../records";
import { cellKey } from "./cells";

/** Finds numbered things by place, in square cells of `cell` metres. */
export class SpatialHash {
  readonly cells = new Map<number, number[]>();

  constructor(readonly cell: number) {}

  /** Lists the thing in every cell that a square around it touches. */
  insert(id: number, x: number, z: number, r: number): void {
    forCells({ minX: x - r, maxX: x + r, minZ: z - r, maxZ: z + r }, this.cell, (key) => listIn(this.cells, key, id));
  }

  at(x: number, z: number): readonly number[] | undefined {
    return this.cells.get(cellKey(Math.floor(x / this.cell), Math.floor(z / this.cell)));
  }

  /** Everything in the cells that the box touches, each thing once. */
  query(box: Box): number[] {
    const found = new Set<number>();
    forCells(box, this.cell, (key) => this.cells.get(key)?.forEach((id) => found.add(id)));
    return [...found];
  }
}

/** Visits all cells that a box touches, from small to large x, and within that from small to large z. */
export function forCells(box: Box, cell: number, visit: (key: number) => void): void {
  const lastX = Math.floor(box.maxX / cell);
  const lastZ = Math.floor(box.maxZ / cell);
  for (let ix = Math.floor(box.minX / cell); ix <= lastX; ix++) {
    for (let iz = Math.floor(box.minZ / cell); iz <= lastZ; iz++) visit(cellKey(ix, iz));
  }
}

export function listIn(cells: Map<number, number[]>, key: number, id: number): void {
  const list = cells.get(key);
  if (list) list.push(id);
  else cells.set(key, [id]);
}

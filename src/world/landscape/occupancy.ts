import type { Circle } from "../records";
import { boxAround, cellKey } from "../space/cells";
import { forCells } from "../space/spatialHash";

/** Which squares of the ground, `cellM` wide, are taken. A circle takes every one that the square around it touches. */
export class OccupancyCells {
  readonly #cells = new Set<number>();

  constructor(
    circles: readonly Circle[] = [],
    private readonly cellM = 6,
  ) {
    for (const { x, z, r } of circles) this.mark(x, z, r);
  }

  mark(x: number, z: number, r: number): void {
    forCells(boxAround(x, z, r), this.cellM, (key) => this.#cells.add(key));
  }

  has(x: number, z: number, r = 0): boolean {
    const [toX, toZ] = [Math.floor((x + r) / this.cellM), Math.floor((z + r) / this.cellM)];
    for (let ix = Math.floor((x - r) / this.cellM); ix <= toX; ix++) {
      for (let iz = Math.floor((z - r) / this.cellM); iz <= toZ; iz++)
        if (this.#cells.has(cellKey(ix, iz))) return true;
    }
    return false;
  }
}

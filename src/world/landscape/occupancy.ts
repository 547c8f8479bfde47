import type { Circle } from "../records";
import { cellKey } from "../space/cells";
import { forCells } from "../space/spatialHash";

const cellM = 6;

/** Which cells of 6 m are taken, marked by the squares around circles. */
export class ScatterOccupancy {
  readonly #cells = new Set<number>();

  constructor(circles: readonly Circle[]) {
    for (const { x, z, r } of circles) {
      forCells({ minX: x - r, maxX: x + r, minZ: z - r, maxZ: z + r }, cellM, (key) => this.#cells.add(key));
    }
  }

  has(x: number, z: number): boolean {
    return this.#cells.has(cellKey(Math.floor(x / cellM), Math.floor(z / cellM)));
  }
}

const cellM = 4;
const offset = 32_768;
const width = 65_536;

/** Which squares of 4 m are taken. A circle takes every one that the square around it touches. */
export class OccupancyCells {
  readonly #cells = new Set<number>();

  mark(x: number, z: number, r: number): void {
    const toZ = Math.floor((z + r) / cellM);
    for (let ix = Math.floor((x - r) / cellM); ix <= Math.floor((x + r) / cellM); ix++) {
      for (let iz = Math.floor((z - r) / cellM); iz <= toZ; iz++) this.#cells.add((ix + offset) * width + iz + offset);
    }
  }

  has(x: number, z: number, r = 0): boolean {
    const toZ = Math.floor((z + r) / cellM);
    for (let ix = Math.floor((x - r) / cellM); ix <= Math.floor((x + r) / cellM); ix++) {
      for (let iz = Math.floor((z - r) / cellM); iz <= toZ; iz++) if (this.#cells.has((ix + offset) * width + iz + offset)) return true;
    }
    return false;
  }
}

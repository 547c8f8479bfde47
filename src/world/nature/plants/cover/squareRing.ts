/**
 * Room for values of the squares around somebody who moves: a square that comes into reach takes the room of one left
 * behind.
 */
export class SquareRing {
  readonly #xs: Int32Array;
  readonly #zs: Int32Array;

  constructor(readonly side: number) {
    this.#xs = new Int32Array(side * side);
    this.#zs = new Int32Array(side * side);
    this.clear();
  }

  /** Place of a square's values. */
  slot(ix: number, iz: number): number {
    const { side } = this;
    const x = ix % side;
    const z = iz % side;
    return (z < 0 ? z + side : z) * side + (x < 0 ? x + side : x);
  }

  /**
   * Takes a place for a square. Returns false if another square's values still stand there: they have to be replaced.
   */
  claim(slot: number, ix: number, iz: number): boolean {
    if (this.#xs[slot] === ix && this.#zs[slot] === iz) return true;
    this.#xs[slot] = ix;
    this.#zs[slot] = iz;
    return false;
  }

  clear(): void {
    this.#xs.fill(0x7fffffff);
  }
}

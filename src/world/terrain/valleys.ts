import { smoothStep } from "../../core/easing";
import { type GroundLine, LineGrid } from "./lineGrid";

/** The valleys that rivers have cut into the relief. They end `width` metres away from a river. */
export class Valleys {
  readonly #grid = new LineGrid(160);

  constructor(
    rivers: readonly GroundLine[],
    readonly width: number,
  ) {
    for (const { xs, zs } of rivers) {
      const isKept = (_: number, k: number) => k % 5 === 0 || k === xs.length - 1;
      this.#grid.add({ xs: xs.filter(isKept), zs: zs.filter(isKept) }, width);
    }
  }

  /** Share of the relief that is left, 0 in the middle of a river. */
  at(x: number, z: number): number {
    return this.#grid.nearest(x, z) ? smoothStep(0, this.width, this.#grid.found.d) : 1;
  }
}

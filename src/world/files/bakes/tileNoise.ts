import { lerp, smoothUnit } from "../../../core/easing";
import { hash3 } from "../../space/random";

/**
 * Noise from 0 to less than 1, random at whole coordinates and smooth between them. It repeats after each period that
 * isn't 0.
 */
export function tileNoise(x: number, y: number, periodX: number, periodY: number, seed: number): number {
  const ix = Math.floor(x);
  const iy = Math.floor(y);
  const left = wrap(ix, periodX);
  const right = wrap(ix + 1, periodX);
  const near = wrap(iy, periodY);
  const far = wrap(iy + 1, periodY);
  const fx = smoothUnit(x - ix);
  return lerp(
    lerp(hash3(left, near, seed), hash3(right, near, seed), fx),
    lerp(hash3(left, far, seed), hash3(right, far, seed), fx),
    smoothUnit(y - iy),
  );
}

function wrap(corner: number, period: number): number {
  return period > 0 ? ((corner % period) + period) % period : corner;
}

/**
 * Gives the noise of `tileNoise` for a whole picture: read row by row, it is several times quicker than point by point.
 * It repeats along y.
 */
export class NoiseRows {
  readonly #lattice: Float32Array;
  readonly #width: number;
  readonly #blended: Float32Array;
  readonly #left: Uint16Array;
  readonly #right: Uint16Array;
  readonly #share: Float32Array;
  readonly #row: Float32Array;

  /** `xs` are where the picture's columns lie in the lattice; `wraps` makes it repeat along x too. */
  constructor(
    xs: ArrayLike<number>,
    columns: number,
    readonly rows: number,
    seed: number,
    wraps = false,
  ) {
    const width = (this.#width = wraps ? columns : columns + 2);
    this.#lattice = new Float32Array(width * rows);
    for (let row = 0, k = 0; row < rows; row++) {
      for (let column = 0; column < width; column++, k++) this.#lattice[k] = hash3(column, row, seed);
    }
    this.#blended = new Float32Array(width);
    this.#left = Uint16Array.from(xs, (x) => (wraps ? Math.floor(x) % columns : Math.min(Math.floor(x), width - 2)));
    this.#right = this.#left.map((left) => (left + 1) % width);
    this.#share = Float32Array.from(xs, (x, i) => smoothUnit(wraps ? x - Math.floor(x) : x - this.#left[i]));
    this.#row = new Float32Array(xs.length);
  }

  /** The values of one row, in an array that the next call overwrites. */
  at(y: number): Float32Array {
    const iy = Math.floor(y);
    const near = (iy % this.rows) * this.#width;
    const far = ((iy + 1) % this.rows) * this.#width;
    const fy = smoothUnit(y - iy);
    const blended = this.#blended;
    for (let i = 0; i < blended.length; i++) blended[i] = lerp(this.#lattice[near + i], this.#lattice[far + i], fy);
    const row = this.#row;
    for (let i = 0; i < row.length; i++) row[i] = lerp(blended[this.#left[i]], blended[this.#right[i]], this.#share[i]);
    return row;
  }
}

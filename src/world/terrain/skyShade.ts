import type { TerrainField } from "../records";
import { BoundedMap } from "../space/boundedMap";
import { cellKey } from "../space/cells";

const stepM = 32;
const cells = 16;
/** How many nodes away a horizon is looked for. */
const reaches = [1, 2, 4, 8];
export const horizonM = 8 * stepM;
/** Exaggerates the shade: as weak as in nature, it wouldn't show gullies through the haze. */
const depth = 4;
const ways = [
  [1, 0],
  [1, 1],
  [0, 1],
  [-1, 1],
  [-1, 0],
  [-1, -1],
  [0, -1],
  [1, -1],
] as const;

/**
 * How much of the sky higher land hides from each place, on a grid of 32 m: far away, gullies are told from ridges by
 * nothing else.
 */
export class SkyShade {
  readonly #heights: NodeValues;
  readonly #shades: NodeValues;

  constructor(field: Pick<TerrainField, "heightAt">) {
    this.#heights = new NodeValues((i, j) => field.heightAt(i * stepM, j * stepM));
    this.#shades = new NodeValues((i, j) => this.#shadeOf(i, j));
  }

  get cachedBlocks(): number {
    return this.#heights.cachedBlocks + this.#shades.cachedBlocks;
  }

  /** Shade at a place, from 0 under an open sky to 1. */
  at(x: number, z: number): number {
    const i = Math.floor(x / stepM);
    const j = Math.floor(z / stepM);
    const fx = x / stepM - i;
    const near = this.#shades.at(i, j) * (1 - fx) + this.#shades.at(i + 1, j) * fx;
    const far = this.#shades.at(i, j + 1) * (1 - fx) + this.#shades.at(i + 1, j + 1) * fx;
    return near + (far - near) * (z / stepM - j);
  }

  #shadeOf(i: number, j: number): number {
    const heights = this.#heights;
    const h = heights.at(i, j);
    const slopeX = (heights.at(i + 1, j) - heights.at(i - 1, j)) / (2 * stepM);
    const slopeZ = (heights.at(i, j + 1) - heights.at(i, j - 1)) / (2 * stepM);
    let sum = 0;
    for (const [di, dj] of ways) {
      const length = di !== 0 && dj !== 0 ? Math.SQRT2 : 1;
      // Leaves out what a slope hides from itself: its light already depends on the way it faces.
      const own = Math.max(0, (slopeX * di + slopeZ * dj) / length);
      let rise = own;
      for (const reach of reaches)
        rise = Math.max(rise, (heights.at(i + reach * di, j + reach * dj) - h) / (reach * length * stepM));
      sum += (rise - own) ** 2 / ((1 + rise * rise) * (1 + own * own));
    }
    return 1 - (1 - sum / ways.length) ** depth;
  }
}

/** Values at the nodes of a grid, each worked out when it is first asked for. */
class NodeValues {
  readonly #blocks = new BoundedMap<number, Float32Array>(600);
  readonly #make: (i: number, j: number) => number;

  constructor(make: (i: number, j: number) => number) {
    this.#make = make;
  }

  get cachedBlocks(): number {
    return this.#blocks.size;
  }

  at(i: number, j: number): number {
    const bi = Math.floor(i / cells);
    const bj = Math.floor(j / cells);
    const key = cellKey(bi, bj);
    let block = this.#blocks.get(key);
    if (!block) this.#blocks.set(key, (block = new Float32Array(cells * cells).fill(NaN)));
    const o = (j - bj * cells) * cells + i - bi * cells;
    return Number.isNaN(block[o]) ? (block[o] = this.#make(i, j)) : block[o];
  }
}

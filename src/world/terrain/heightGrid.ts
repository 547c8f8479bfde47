import type { HeightGrid as Grid, TerrainField } from "../records";
import { BoundedMap } from "../space/boundedMap";
import { cellKey } from "../space/cells";
import { hash3 } from "../space/random";
import { fineReachM, RoadDistances } from "./roadDistances";
import { SkyShade } from "./skyShade";

const stepM = 8;
const cells = 16;
const nodes = cells + 1;

interface GridBlock {
  h: Float32Array;
  d: Float32Array;
  lake: Float32Array;
}

/** The ground on a grid of 8 m, each cell cut into two triangles. Made after all roads are known. */
export class HeightGrid implements Grid {
  static readonly STEP = stepM;
  static readonly FINE_R = fineReachM;

  readonly #blocks = new BoundedMap<number, GridBlock>(1500);
  readonly #roadDistances: RoadDistances;
  readonly #skyShade: SkyShade;
  /** What `#locate` found last: a cell's block, its low corner there, and the place within the cell. */
  #block: GridBlock | undefined;
  #blockX = NaN;
  #blockZ = NaN;
  #o = 0;
  readonly #place = { u: NaN, v: NaN };

  constructor(
    readonly field: TerrainField,
    readonly seed: number,
  ) {
    this.#roadDistances = new RoadDistances(field.roads);
    this.#skyShade = new SkyShade(field);
  }

  get cachedBlocks(): number {
    return this.#blocks.size + this.#roadDistances.cachedBlocks + this.#skyShade.cachedBlocks;
  }

  heightAt(x: number, z: number): number {
    const { h } = this.#locate(x, z);
    const { u, v } = this.#place;
    const h00 = h[this.#o];
    const h10 = h[this.#o + 1];
    const h01 = h[this.#o + nodes];
    const h11 = h[this.#o + nodes + 1];
    if (isFlipped(Math.floor(x / stepM), Math.floor(z / stepM), this.seed)) {
      return u + v <= 1 ? h00 + (h10 - h00) * u + (h01 - h00) * v : h11 + (h01 - h11) * (1 - u) + (h10 - h11) * (1 - v);
    }
    return u >= v ? h00 + (h10 - h00) * u + (h11 - h10) * v : h00 + (h11 - h01) * u + (h01 - h00) * v;
  }

  slopeAt(x: number, z: number): number {
    const { h } = this.#locate(x, z);
    const { u, v } = this.#place;
    // The triangle has one edge along x and one along z: which ones?
    const flipped = isFlipped(Math.floor(x / stepM), Math.floor(z / stepM), this.seed);
    const isHighZ = flipped ? u + v > 1 : u < v;
    const isHighX = flipped ? u + v > 1 : u >= v;
    const alongX = this.#o + (isHighZ ? nodes : 0);
    const alongZ = this.#o + (isHighX ? 1 : 0);
    const riseX = h[alongX + 1] - h[alongX];
    const riseZ = h[alongZ + nodes] - h[alongZ];
    return Math.sqrt(riseX * riseX + riseZ * riseZ) / stepM;
  }

  dRoadAt(x: number, z: number): number {
    const near = this.#roadDistances.at(x, z);
    return near < fineReachM ? near : this.#blend(this.#locate(x, z).d);
  }

  lakeAt(x: number, z: number): number {
    return this.#blend(this.#locate(x, z).lake);
  }

  skyShadeAt(x: number, z: number): number {
    return this.#skyShade.at(x, z);
  }

  #blend(values: Float32Array): number {
    const { u, v } = this.#place;
    const o = this.#o;
    const near = values[o] + (values[o + 1] - values[o]) * u;
    return near + (values[o + nodes] + (values[o + nodes + 1] - values[o + nodes]) * u - near) * v;
  }

  #locate(x: number, z: number): GridBlock {
    const ci = Math.floor(x / stepM);
    const cj = Math.floor(z / stepM);
    const bx = Math.floor(ci / cells);
    const bz = Math.floor(cj / cells);
    if (!this.#block || bx !== this.#blockX || bz !== this.#blockZ) {
      const key = cellKey(bx, bz);
      let block = this.#blocks.get(key);
      if (!block) this.#blocks.set(key, (block = makeBlock(this.field, bx, bz)));
      this.#block = block;
      this.#blockX = bx;
      this.#blockZ = bz;
    }
    this.#o = (cj - bz * cells) * nodes + ci - bx * cells;
    this.#place.u = x / stepM - ci;
    this.#place.v = z / stepM - cj;
    return this.#block;
  }
}

/**
 * Which way a cell is cut is left to chance, so that slopes show no grain. A flipped cell is cut from its corner at
 * high x and low z to that at low x and high z.
 */
export function isFlipped(ci: number, cj: number, seed: number): boolean {
  return hash3(ci, cj, seed) >= 0.5;
}

function makeBlock(field: TerrainField, bx: number, bz: number): GridBlock {
  const values = () => new Float32Array(nodes * nodes);
  const block = { h: values(), d: values(), lake: values() };
  for (let o = 0; o < nodes * nodes; o++) {
    const { h, d, lake } = field.sample(
      (bx * cells + (o % nodes)) * stepM,
      (bz * cells + Math.floor(o / nodes)) * stepM,
      stepM,
    );
    block.h[o] = h;
    block.d[o] = d;
    block.lake[o] = lake;
  }
  return block;
}

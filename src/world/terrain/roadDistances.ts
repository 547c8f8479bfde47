import { clamp } from "../../core/numbers";
import type { RouteIndex, RoutePath } from "../records";
import { BoundedMap } from "../space/boundedMap";
import { cellKey } from "../space/cells";

const stepM = 2;
const cells = 32;
const nodes = cells + 1;
const blockM = stepM * cells;
export const fineReachM = 34;

/** Exact distances to the nearest road on a grid of 2 m, only close to roads. */
export class RoadDistances {
  readonly #roads: readonly { route: RoutePath; index: RouteIndex }[];
  readonly #blocks = new BoundedMap<number, Float32Array | null>(1500);
  #last: Float32Array | null = null;
  #lastX = NaN;
  #lastZ = NaN;

  constructor(roads: readonly { route: RoutePath; index: RouteIndex }[]) {
    this.#roads = roads;
  }

  get cachedBlocks(): number {
    return this.#blocks.size;
  }

  /** Distance to the nearest road. Infinite where one of the grid nodes around has no road within 34 m. */
  at(x: number, z: number): number {
    const u = Math.floor(x / stepM);
    const v = Math.floor(z / stepM);
    const bx = Math.floor(u / cells);
    const bz = Math.floor(v / cells);
    const block = this.#block(bx, bz);
    if (!block) return Infinity;
    const o = (v - bz * cells) * nodes + u - bx * cells;
    const d00 = block[o];
    const d10 = block[o + 1];
    const d01 = block[o + nodes];
    const d11 = block[o + nodes + 1];
    if (Math.max(d00, d10, d01, d11) >= fineReachM) return Infinity;
    const fx = x / stepM - u;
    const near = d00 + (d10 - d00) * fx;
    return near + (d01 + (d11 - d01) * fx - near) * (z / stepM - v);
  }

  #block(bx: number, bz: number): Float32Array | null {
    if (bx === this.#lastX && bz === this.#lastZ) return this.#last;
    const key = cellKey(bx, bz);
    let block = this.#blocks.get(key);
    if (block === undefined) this.#blocks.set(key, (block = this.#makeBlock(bx * blockM, bz * blockM)));
    this.#lastX = bx;
    this.#lastZ = bz;
    return (this.#last = block);
  }

  #makeBlock(ox: number, oz: number): Float32Array | null {
    const box = {
      minX: ox - fineReachM,
      maxX: ox + blockM + fineReachM,
      minZ: oz - fineReachM,
      maxZ: oz + blockM + fineReachM,
    };
    let block: Float32Array | null = null;
    for (const { route, index } of this.#roads) {
      const segments = new Set<number>();
      index.forSegments(box, (segment) => segments.add(segment));
      if (segments.size > 0) block ??= new Float32Array(nodes * nodes).fill(Infinity);
      for (const segment of segments) lowerDistances(block!, route, segment, ox, oz);
    }
    return block;
  }
}

function lowerDistances(block: Float32Array, { xs, zs, count }: RoutePath, i: number, ox: number, oz: number): void {
  const j = (i + 1) % count;
  const dx = xs[j] - xs[i];
  const dz = zs[j] - zs[i];
  const lastU = Math.min(cells, Math.ceil((Math.max(xs[i], xs[j]) + fineReachM - ox) / stepM));
  const lastV = Math.min(cells, Math.ceil((Math.max(zs[i], zs[j]) + fineReachM - oz) / stepM));
  for (let v = Math.max(0, Math.floor((Math.min(zs[i], zs[j]) - fineReachM - oz) / stepM)); v <= lastV; v++) {
    for (let u = Math.max(0, Math.floor((Math.min(xs[i], xs[j]) - fineReachM - ox) / stepM)); u <= lastU; u++) {
      const x = ox + u * stepM - xs[i];
      const z = oz + v * stepM - zs[i];
      const t = clamp((x * dx + z * dz) / (dx * dx + dz * dz || 1), 0, 1);
      const d = Math.sqrt((x - t * dx) * (x - t * dx) + (z - t * dz) * (z - t * dz));
      if (d < block[v * nodes + u]) block[v * nodes + u] = d;
    }
  }
}

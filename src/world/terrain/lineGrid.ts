import { clamp } from "../../core/numbers";
import type { Box } from "../records";
import { expandBox } from "../space/cells";
import { forCells, listIn, SpatialHash } from "../space/spatialHash";

export interface GroundLine {
  xs: Float64Array;
  zs: Float64Array;
}

export function lineBox({ xs, zs }: GroundLine): Box {
  return { minX: Math.min(...xs), maxX: Math.max(...xs), minZ: Math.min(...zs), maxZ: Math.max(...zs) };
}

/** Finds the nearest of several lines such as rivers. Only places within `reachM` of a line are sure to see it. */
export class LineGrid {
  /** What `nearest` found last: `t` is the share of the segment. */
  readonly found = { d: NaN, line: 0, segment: 0, t: NaN };
  readonly #cells: SpatialHash;
  /**
   * Segments of all lines, one after the other. Each has five numbers: x and z of its beginning, the way to its end,
   * and the square of its length.
   */
  readonly #segments: number[] = [];
  /** For each segment its line, and for each line its first segment. */
  readonly #lineOf: number[] = [];
  readonly #first: number[] = [];

  constructor(cellM: number) {
    this.#cells = new SpatialHash(cellM);
  }

  add({ xs, zs }: GroundLine, reachM: number): void {
    const line = this.#first.push(this.#lineOf.length) - 1;
    for (let k = 0; k + 1 < xs.length; k++) {
      const box = {
        minX: Math.min(xs[k], xs[k + 1]),
        maxX: Math.max(xs[k], xs[k + 1]),
        minZ: Math.min(zs[k], zs[k + 1]),
        maxZ: Math.max(zs[k], zs[k + 1]),
      };
      const dx = xs[k + 1] - xs[k];
      const dz = zs[k + 1] - zs[k];
      this.#segments.push(xs[k], zs[k], dx, dz, dx * dx + dz * dz || 1);
      const segment = this.#lineOf.push(line) - 1;
      forCells(expandBox(box, reachM), this.#cells.cell, (key) => listIn(this.#cells.cells, key, segment));
    }
  }

  nearest(x: number, z: number): boolean {
    const listed = this.#cells.at(x, z);
    if (!listed) return false;
    let nearest = Infinity;
    let best = listed[0];
    for (let n = 0; n < listed.length; n++) {
      const q = this.#squared(listed[n], x, z);
      if (q >= nearest) continue;
      nearest = q;
      best = listed[n];
    }
    const line = this.#lineOf[best];
    this.found.line = line;
    this.found.segment = best - this.#first[line];
    this.found.t = this.#shareAt(best, x, z);
    this.found.d = Math.sqrt(nearest);
    return true;
  }

  /**
   * Distance to the edge of the nearest line, whose `widths` are given: negative within a line, infinite far from all.
   */
  clearance(x: number, z: number, widths: readonly { width: number }[]): number {
    const listed = this.#cells.at(x, z);
    let clear = Infinity;
    for (let n = 0; listed && n < listed.length; n++) {
      clear = Math.min(clear, Math.sqrt(this.#squared(listed[n], x, z)) - widths[this.#lineOf[listed[n]]].width / 2);
    }
    return clear;
  }

  /** How far along a segment its place nearest to this one lies. */
  #shareAt(segment: number, x: number, z: number): number {
    const all = this.#segments;
    const at = 5 * segment;
    return clamp(((x - all[at]) * all[at + 2] + (z - all[at + 1]) * all[at + 3]) / all[at + 4], 0, 1);
  }

  #squared(segment: number, x: number, z: number): number {
    const all = this.#segments;
    const at = 5 * segment;
    const t = this.#shareAt(segment, x, z);
    const awayX = x - all[at] - t * all[at + 2];
    const awayZ = z - all[at + 1] - t * all[at + 3];
    return awayX * awayX + awayZ * awayZ;
  }
}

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

/** A line's number and its segment share one number. */
const perLine = 1_000_000;

/** Finds the nearest of several lines such as rivers. Only places within `reachM` of a line are sure to see it. */
export class LineGrid {
  readonly lines: GroundLine[] = [];
  /** What `nearest` found last: `t` is the share of the segment. */
  readonly found = { d: NaN, line: 0, segment: 0, t: NaN };
  readonly #cells: SpatialHash;
  #t = NaN;

  constructor(cellM: number) {
    this.#cells = new SpatialHash(cellM);
  }

  add(line: GroundLine, reachM: number): void {
    const { xs, zs } = line;
    const first = perLine * (this.lines.push(line) - 1);
    for (let k = 0; k + 1 < xs.length; k++) {
      const box = { minX: Math.min(xs[k], xs[k + 1]), maxX: Math.max(xs[k], xs[k + 1]), minZ: Math.min(zs[k], zs[k + 1]), maxZ: Math.max(zs[k], zs[k + 1]) };
      forCells(expandBox(box, reachM), this.#cells.cell, (key) => listIn(this.#cells.cells, key, first + k));
    }
  }

  nearest(x: number, z: number): boolean {
    const listed = this.#cells.at(x, z);
    if (!listed) return false;
    let nearest = Infinity;
    for (let n = 0; n < listed.length; n++) {
      const q = this.#squared(listed[n], x, z);
      if (q >= nearest) continue;
      nearest = q;
      this.found.line = Math.floor(listed[n] / perLine);
      this.found.segment = listed[n] % perLine;
      this.found.t = this.#t;
    }
    this.found.d = Math.sqrt(nearest);
    return true;
  }

  /** To the nearest edge of the lines, which are as wide as given; infinite far from them. */
  clearance(x: number, z: number, widths: readonly { width: number }[]): number {
    const listed = this.#cells.at(x, z);
    let clear = Infinity;
    for (let n = 0; listed && n < listed.length; n++) {
      clear = Math.min(clear, Math.sqrt(this.#squared(listed[n], x, z)) - widths[Math.floor(listed[n] / perLine)].width / 2);
    }
    return clear;
  }

  #squared(code: number, x: number, z: number): number {
    const { xs, zs } = this.lines[Math.floor(code / perLine)];
    const k = code % perLine;
    const dx = xs[k + 1] - xs[k];
    const dz = zs[k + 1] - zs[k];
    const t = clamp(((x - xs[k]) * dx + (z - zs[k]) * dz) / (dx * dx + dz * dz || 1), 0, 1);
    const awayX = x - xs[k] - t * dx;
    const awayZ = z - zs[k] - t * dz;
    this.#t = t;
    return awayX * awayX + awayZ * awayZ;
  }
}

import { clamp } from "../../core/numbers";
import type { Box, RouteIndex as Index, RoutePath, SegmentHit } from "../records";
import { cellKey } from "../space/cells";
import { forCells, listIn } from "../space/spatialHash";

/** Finds what of a route lies near a place, without walking along all of it. */
export class RouteIndex implements Index {
  static readonly SEG_CELL = 32;
  static readonly PT_CELL = 256;
  static readonly PT_STEP = 12;

  readonly segCount: number;
  readonly segs = new Map<number, number[]>();
  readonly pts = new Map<number, number[]>();
  readonly sx: Float64Array;
  readonly sz: Float64Array;
  readonly sa: Float64Array;
  readonly si: Int32Array;

  constructor(readonly route: RoutePath) {
    const { count, loop, ds, xs, zs, alts } = route;
    this.segCount = loop ? count : count - 1;
    for (let i = 0; i < this.segCount; i++) {
      const j = (i + 1) % count;
      const box = {
        minX: Math.min(xs[i], xs[j]),
        maxX: Math.max(xs[i], xs[j]),
        minZ: Math.min(zs[i], zs[j]),
        maxZ: Math.max(zs[i], zs[j]),
      };
      forCells(box, RouteIndex.SEG_CELL, (key) => listIn(this.segs, key, i));
    }

    const stride = Math.max(1, Math.round(RouteIndex.PT_STEP / ds));
    this.si = Int32Array.from({ length: Math.ceil(count / stride) }, (_, point) => point * stride);
    this.sx = Float64Array.from(this.si, (i) => xs[i]);
    this.sz = Float64Array.from(this.si, (i) => zs[i]);
    this.sa = Float64Array.from(this.si, (i) => alts[i]);
    for (let point = 0; point < this.si.length; point++) {
      const cell = cellKey(
        Math.floor(this.sx[point] / RouteIndex.PT_CELL),
        Math.floor(this.sz[point] / RouteIndex.PT_CELL),
      );
      listIn(this.pts, cell, point);
    }
  }

  /** Visits the segments near a box, each once for every cell that it shares with the box. */
  forSegments(box: Box, visit: (segment: number) => void): void {
    forCells(box, RouteIndex.SEG_CELL, (key) => this.segs.get(key)?.forEach((segment) => visit(segment)));
  }

  forPoints(box: Box, visit: (point: number) => void): void {
    forCells(box, RouteIndex.PT_CELL, (key) => this.pts.get(key)?.forEach((point) => visit(point)));
  }

  /** Finds the nearest segment within a radius; of several that are equally near, the one that it comes across last. */
  nearest(x: number, z: number, radius: number): SegmentHit | undefined {
    const { xs, zs, count } = this.route;
    const cell = RouteIndex.SEG_CELL;
    let best = radius;
    let segment = -1;
    let share = 0;
    // Asked very often, so it makes neither closures nor records on its way.
    for (let ix = Math.floor((x - radius) / cell); ix <= Math.floor((x + radius) / cell); ix++) {
      for (let iz = Math.floor((z - radius) / cell); iz <= Math.floor((z + radius) / cell); iz++) {
        const listed = this.segs.get(cellKey(ix, iz));
        for (let n = 0; listed && n < listed.length; n++) {
          const i = listed[n];
          const j = (i + 1) % count;
          const dx = xs[j] - xs[i];
          const dz = zs[j] - zs[i];
          const t = clamp(((x - xs[i]) * dx + (z - zs[i]) * dz) / (dx * dx + dz * dz || 1), 0, 1);
          const awayX = x - xs[i] - t * dx;
          const awayZ = z - zs[i] - t * dz;
          const d = Math.sqrt(awayX * awayX + awayZ * awayZ);
          if (d > best) continue;
          best = d;
          segment = i;
          share = t;
        }
      }
    }
    return segment < 0 ? undefined : { d: best, i: segment, t: share };
  }

  lowestAbove(x: number, z: number, radius: number, y: number): number {
    const { xs, zs, alts, count } = this.route;
    const cell = RouteIndex.SEG_CELL;
    let lowest = Infinity;
    // Asked in every frame, so it makes no closures.
    for (let ix = Math.floor((x - radius) / cell); ix <= Math.floor((x + radius) / cell); ix++) {
      for (let iz = Math.floor((z - radius) / cell); iz <= Math.floor((z + radius) / cell); iz++) {
        const listed = this.segs.get(cellKey(ix, iz));
        for (let n = 0; listed && n < listed.length; n++) {
          const i = listed[n];
          const j = (i + 1) % count;
          // Nearly every road lies below `y`.
          if (Math.max(alts[i], alts[j]) <= y) continue;
          const dx = xs[j] - xs[i];
          const dz = zs[j] - zs[i];
          const t = clamp(((x - xs[i]) * dx + (z - zs[i]) * dz) / (dx * dx + dz * dz || 1), 0, 1);
          if (Math.hypot(xs[i] + dx * t - x, zs[i] + dz * t - z) > radius) continue;
          const alt = alts[i] + (alts[j] - alts[i]) * t;
          if (alt > y) lowest = Math.min(lowest, alt);
        }
      }
    }
    return lowest;
  }
}

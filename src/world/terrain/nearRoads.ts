import { lerp } from "../../core/easing";
import { clamp } from "../../core/numbers";
import type { RoadNear, RouteIndex, RoutePath, Side } from "../records";
import { cellKey } from "../space/cells";
import { listIn } from "../space/spatialHash";

const cellM = 80;
/** Bits for a sample's index: a road's number and its sample share one number. */
const sampleBits = 22;
const sampleMask = 2 ** sampleBits - 1;

/** All roads of a world, and the exact way from a place to the nearest one. */
export class NearRoads {
  readonly roads: { route: RoutePath; index: RouteIndex }[] = [];
  /** What `find` found last. */
  readonly found: RoadNear = { d: NaN, footAlt: NaN, idw: NaN, side: 1, idx: 0, road: 0 };
  readonly #fine = new Map<number, number[]>();
  /**
   * Samples around the cell that was asked for last, each with its place and altitude: the next place is often in the
   * same cell.
   */
  readonly #around = { codes: [] as number[], xs: [] as number[], zs: [] as number[], alts: [] as number[] };
  #aroundX = NaN;
  #aroundZ = NaN;
  /** The place that was asked for last: some ask for the land and the road there, one after the other. */
  #lastX = NaN;
  #lastZ = NaN;
  #isFound = false;

  add(route: RoutePath, index: RouteIndex): void {
    const road = this.roads.push({ route, index }) - 1;
    const list = (i: number) =>
      listIn(
        this.#fine,
        cellKey(Math.floor(route.xs[i] / cellM), Math.floor(route.zs[i] / cellM)),
        (road << sampleBits) | i,
      );
    for (let i = 0; i < route.count; i += 2) list(i);
    if (!route.loop && route.count % 2 === 0) list(route.count - 1);
    this.#aroundX = NaN;
    this.#lastX = NaN;
  }

  /** False where no road is near: at least 80 m away from all. */
  find(x: number, z: number): boolean {
    if (x !== this.#lastX || z !== this.#lastZ) this.#isFound = this.#find(x, z);
    this.#lastX = x;
    this.#lastZ = z;
    return this.#isFound;
  }

  #find(x: number, z: number): boolean {
    this.#lookAround(Math.floor(x / cellM), Math.floor(z / cellM));
    const { codes, xs, zs, alts } = this.#around;
    let nearest = Infinity;
    let code = -1;
    let weights = 0;
    let sum = 0;
    for (let n = 0; n < codes.length; n++) {
      const dx = xs[n] - x;
      const dz = zs[n] - z;
      const q = dx * dx + dz * dz;
      if (q < nearest) {
        nearest = q;
        code = codes[n];
      }
      // Samples come and go with the cells: at 80 m they must count for nothing, or the ground would get steps along
      // the cells' borders.
      if (q >= cellM * cellM) continue;
      const share = 1 - q / (cellM * cellM);
      const weight = (share * share) / (q * q + 1);
      weights += weight;
      sum += weight * alts[n];
    }
    if (code < 0) return false;
    this.#findFoot(x, z, code >> sampleBits, code & sampleMask);
    this.found.idw = weights > 0 ? sum / weights : this.found.footAlt;
    return true;
  }

  #lookAround(cx: number, cz: number): void {
    if (cx === this.#aroundX && cz === this.#aroundZ) return;
    this.#aroundX = cx;
    this.#aroundZ = cz;
    const { codes, xs, zs, alts } = this.#around;
    codes.length = xs.length = zs.length = alts.length = 0;
    for (let ix = cx - 1; ix <= cx + 1; ix++) {
      for (let iz = cz - 1; iz <= cz + 1; iz++) {
        const listed = this.#fine.get(cellKey(ix, iz));
        for (let n = 0; listed && n < listed.length; n++) {
          const { route } = this.roads[listed[n] >> sampleBits];
          const i = listed[n] & sampleMask;
          codes.push(listed[n]);
          xs.push(route.xs[i]);
          zs.push(route.zs[i]);
          alts.push(route.alts[i]);
        }
      }
    }
  }

  #findFoot(x: number, z: number, road: number, sample: number): void {
    const { found } = this;
    const { xs, zs, alts, count, loop } = this.roads[road].route;
    let nearest = Infinity;
    for (let k = sample - 3; k < sample + 3; k++) {
      if (!loop && (k < 0 || k + 1 >= count)) continue;
      const i = (k + count) % count;
      const j = (i + 1) % count;
      const sx = xs[j] - xs[i];
      const sz = zs[j] - zs[i];
      const t = clamp(((x - xs[i]) * sx + (z - zs[i]) * sz) / (sx * sx + sz * sz || 1), 0, 1);
      const awayX = x - xs[i] - t * sx;
      const awayZ = z - zs[i] - t * sz;
      const q = awayX * awayX + awayZ * awayZ;
      if (q >= nearest) continue;
      nearest = q;
      found.d = Math.sqrt(q);
      found.footAlt = lerp(alts[i], alts[j], t);
      found.side = awayZ * sx - awayX * sz >= 0 ? 1 : -1;
      found.idx = t < 0.5 ? i : j;
      found.road = road;
    }
  }
}

/** The side of a sample on which a place lies. */
export function sideOf(route: RoutePath, sample: number, x: number, z: number): Side {
  const [dirX, dirZ] = route.dirAt(sample);
  return (z - route.zs[sample]) * dirX - (x - route.xs[sample]) * dirZ >= 0 ? 1 : -1;
}

import { smoothStep } from "../../core/easing";
import type { CoastProfile, RouteIndex, RoutePath } from "../records";
import { BoundedMap } from "../space/boundedMap";
import { cellKey, expandBox, pointInPolygon } from "../space/cells";
import { sideOf } from "./nearRoads";

/** Nodes lie 40 m apart; the last ones of a block are also the first of the next. */
const stepM = 40;
const cells = 8;
const nodes = cells + 1;
const blockM = stepM * cells;
const reachM = 1100;
const fullM = 650;
const farSeaM = 3000;
/** Metres of land beyond the road that mean that there is no coast. */
export const noCoastM = 1200;

interface CoarseBlock {
  /** Altitude that the land starts from. */
  hr: Float32Array;
  /** Distance to the nearest road, at most 1,100 m. */
  d: Float32Array;
  /** Nearest sample of the main route, −1 far from it. */
  idx: Float32Array;
  /** 1 within the loop. */
  inside?: Float32Array;
  /** Metres of land between the road's flat band and the shore. */
  edge?: Float32Array;
}

export interface CoarseSource {
  roads: readonly { route: RoutePath; index: RouteIndex }[];
  /** Altitude to which the land returns far from all roads. */
  aRef: number;
  coast?: CoastProfile;
  /** The loop around a lake. */
  polygon?: { xs: Float64Array; zs: Float64Array };
}

/** What changes slowly over the land, worked out in blocks and kept. */
export class CoarseGround {
  /** What `at` found last. */
  readonly found = { hr: NaN, d: NaN, inside: NaN, edge: NaN };
  readonly #source: CoarseSource;
  #blocks = new BoundedMap<number, CoarseBlock>(1500);
  #last: CoarseBlock | undefined;
  #lastX = NaN;
  #lastZ = NaN;

  constructor(source: CoarseSource) {
    this.#source = source;
  }

  get cachedBlocks(): number {
    return this.#blocks.size;
  }

  /** Forgets all blocks, for a new set of roads. */
  forget(): void {
    this.#blocks = new BoundedMap(1500);
    this.#lastX = NaN;
  }

  at(x: number, z: number): void {
    const u = Math.floor(x / stepM);
    const v = Math.floor(z / stepM);
    const bx = Math.floor(u / cells);
    const bz = Math.floor(v / cells);
    const { hr, d, inside, edge } = this.#block(bx, bz);
    const o = (v - bz * cells) * nodes + u - bx * cells;
    const fx = x / stepM - u;
    const fz = z / stepM - v;
    this.found.hr = blend(hr, o, fx, fz);
    this.found.d = blend(d, o, fx, fz);
    this.found.inside = inside ? blend(inside, o, fx, fz) : 0;
    this.found.edge = edge ? blend(edge, o, fx, fz) : noCoastM;
  }

  nearestIdx(x: number, z: number): number {
    const u = Math.round(x / stepM);
    const v = Math.round(z / stepM);
    const bx = Math.floor(u / cells);
    const bz = Math.floor(v / cells);
    return this.#block(bx, bz).idx[(v - bz * cells) * nodes + u - bx * cells];
  }

  #block(bx: number, bz: number): CoarseBlock {
    if (this.#last && bx === this.#lastX && bz === this.#lastZ) return this.#last;
    const key = cellKey(bx, bz);
    let block = this.#blocks.get(key);
    if (!block) this.#blocks.set(key, (block = makeBlock(this.#source, bx * blockM, bz * blockM)));
    this.#lastX = bx;
    this.#lastZ = bz;
    return (this.#last = block);
  }
}

function blend(values: Float32Array, o: number, u: number, v: number): number {
  const near = values[o] + (values[o + 1] - values[o]) * u;
  const far = values[o + nodes] + (values[o + nodes + 1] - values[o + nodes]) * u;
  return near + (far - near) * v;
}

function makeBlock(source: CoarseSource, ox: number, oz: number): CoarseBlock {
  const { roads, aRef, coast, polygon } = source;
  const [main] = roads;
  const box = { minX: ox, maxX: ox + blockM, minZ: oz, maxZ: oz + blockM };
  const xs: number[] = [];
  const zs: number[] = [];
  const alts: number[] = [];
  const samples: number[] = [];
  for (const { index } of roads) {
    index.forPoints(expandBox(box, reachM), (point) => {
      xs.push(index.sx[point]);
      zs.push(index.sz[point]);
      alts.push(index.sa[point]);
      samples.push(index === main.index ? index.si[point] : -1);
    });
  }

  const values = () => new Float32Array(nodes * nodes);
  const block: CoarseBlock = {
    hr: values(),
    d: values(),
    idx: values(),
    inside: polygon && values(),
    edge: coast && values(),
  };
  for (let o = 0; o < nodes * nodes; o++) {
    const x = ox + (o % nodes) * stepM;
    const z = oz + Math.floor(o / nodes) * stepM;
    let weights = 0.001 / reachM ** 4;
    let sum = weights * aRef;
    let nearest = reachM * reachM;
    let nearestMain = nearest;
    let idx = -1;
    for (let n = 0; n < xs.length; n++) {
      const dx = xs[n] - x;
      const dz = zs[n] - z;
      const q = dx * dx + dz * dz;
      if (q >= reachM * reachM) continue;
      if (q < nearest) nearest = q;
      if (q < nearestMain && samples[n] >= 0) {
        nearestMain = q;
        idx = samples[n];
      }
      const weight = (q <= fullM * fullM ? 1 : smoothStep(reachM, fullM, Math.sqrt(q))) / (q * q + 1);
      weights += weight;
      sum += weight * alts[n];
    }
    block.hr[o] = sum / weights;
    block.d[o] = Math.sqrt(nearest);
    block.idx[o] = idx;
    if (block.inside && polygon) block.inside[o] = pointInPolygon(x, z, polygon.xs, polygon.zs) ? 1 : 0;
    if (block.edge && coast)
      block.edge[o] = idx >= 0 && sideOf(main.route, idx, x, z) === coast.side ? coast.extra[idx] : noCoastM;
  }
  if (coast) reachFarSea(block, coast, main.index, ox, oz);
  return block;
}

/** Carries the sea on to 3 km from the route. */
function reachFarSea(
  { d, idx, edge }: CoarseBlock,
  coast: CoastProfile,
  index: RouteIndex,
  ox: number,
  oz: number,
): void {
  if (!edge || !d.some((far, o) => far >= reachM - 1 && idx[o] < 0)) return;
  const points: number[] = [];
  index.forPoints(
    { minX: ox - farSeaM, maxX: ox + blockM + farSeaM, minZ: oz - farSeaM, maxZ: oz + blockM + farSeaM },
    (point) => points.push(point),
  );
  for (let o = 0; o < nodes * nodes; o++) {
    if (idx[o] >= 0 || d[o] < reachM - 1) continue;
    const x = ox + (o % nodes) * stepM;
    const z = oz + Math.floor(o / nodes) * stepM;
    let nearest = farSeaM * farSeaM;
    let found = -1;
    for (const point of points) {
      const q = (index.sx[point] - x) ** 2 + (index.sz[point] - z) ** 2;
      if (q >= nearest) continue;
      nearest = q;
      found = index.si[point];
    }
    if (found >= 0 && sideOf(index.route, found, x, z) === coast.side) edge[o] = coast.extra[found];
  }
}

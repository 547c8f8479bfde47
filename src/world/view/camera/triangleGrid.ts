import { type Box3, BufferAttribute, type BufferGeometry, type InterleavedBufferAttribute, type Sphere } from "three";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import type { Vec } from "./cameraRecords";

/** The triangles of one shape, sorted into upright columns so that a line of sight meets only few of them. */
export interface TriangleGrid {
  box: Box3;
  sphere: Sphere;
  minX: number;
  minZ: number;
  cell: number;
  nx: number;
  nz: number;
  /** Column o holds `items` from `start[o]` up to before `start[o + 1]`. */
  start: Uint32Array;
  items: Uint32Array;
  pos: Float32Array;
  /** Vertex numbers, three for each triangle; null for a shape without an index. */
  idx: ArrayLike<number> | null;
  /** The last query that looked at a triangle. */
  stamp: Uint32Array;
  run: number;
}

const trianglesPerColumn = 12;
const mostColumns = 160;
/** Triangles or vertices in one step, which takes about 0.1 ms. */
const perStep = 1000;

const clampCell = (i: number, n: number) => clamp(i, 0, n - 1);

/** Sorts a shape's triangles; null when it has none. */
export function* buildTriangleGrid(geometry: BufferGeometry): Steps<TriangleGrid | null> {
  const position = geometry.getAttribute("position");
  const count = position ? Math.floor((geometry.index?.count ?? position.count) / 3) : 0;
  if (count === 0) return null;
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  yield;
  if (!geometry.boundingSphere) geometry.computeBoundingSphere();
  yield;
  const { boundingBox: box, boundingSphere: sphere } = geometry;
  if (!box || !sphere || !Number.isFinite(sphere.radius)) return null;

  const [width, depth] = [box.max.x - box.min.x, box.max.z - box.min.z];
  const cell = Math.max(
    0.01,
    Math.sqrt((width * depth * trianglesPerColumn) / count),
    Math.max(width, depth) / mostColumns,
  );
  const [nx, nz] = [Math.max(1, Math.ceil(width / cell)), Math.max(1, Math.ceil(depth / cell))];
  const grid: TriangleGrid = {
    box,
    sphere,
    minX: box.min.x,
    minZ: box.min.z,
    cell,
    nx,
    nz,
    start: new Uint32Array(nx * nz + 1),
    items: new Uint32Array(),
    pos: yield* plainPositions(position),
    idx: geometry.index?.array ?? null,
    stamp: new Uint32Array(count),
    run: 0,
  };
  yield* fillColumns(grid, count);
  return grid;
}

/** Positions as plain numbers: a shape may have them packed or interleaved. */
function* plainPositions(position: BufferAttribute | InterleavedBufferAttribute): Steps<Float32Array> {
  if (position instanceof BufferAttribute && position.array instanceof Float32Array && position.itemSize === 3)
    return position.array;
  const pos = new Float32Array(position.count * 3);
  for (let i = 0; i < position.count; i++) {
    pos[3 * i] = position.getX(i);
    pos[3 * i + 1] = position.getY(i);
    pos[3 * i + 2] = position.getZ(i);
    if (i % perStep === perStep - 1) yield;
  }
  return pos;
}

function* fillColumns(grid: TriangleGrid, count: number): Steps {
  const { start } = grid;
  // First counts the triangles of each column, then holds the place of the next one in `items`.
  const next = new Uint32Array(start.length - 1);
  for (let t = 0; t < count; t += perStep) {
    list(grid, t, Math.min(count, t + perStep), next);
    yield;
  }
  for (let i = 0; i < next.length; i++) {
    start[i + 1] = start[i] + next[i];
    next[i] = start[i];
  }
  grid.items = new Uint32Array(start[next.length]);
  yield;
  for (let t = 0; t < count; t += perStep) {
    list(grid, t, Math.min(count, t + perStep), next, grid.items);
    yield;
  }
}

/** Moves `next` on for each column that a triangle touches, and notes the triangle there. */
function list(
  { pos, idx, minX, minZ, cell, nx, nz }: TriangleGrid,
  from: number,
  to: number,
  next: Uint32Array,
  items?: Uint32Array,
): void {
  for (let t = from; t < to; t++) {
    const a = 3 * (idx ? idx[3 * t] : 3 * t);
    const b = 3 * (idx ? idx[3 * t + 1] : 3 * t + 1);
    const c = 3 * (idx ? idx[3 * t + 2] : 3 * t + 2);
    const fromX = clampCell(Math.floor((Math.min(pos[a], pos[b], pos[c]) - minX) / cell), nx);
    const toX = clampCell(Math.floor((Math.max(pos[a], pos[b], pos[c]) - minX) / cell), nx);
    const fromZ = clampCell(Math.floor((Math.min(pos[a + 2], pos[b + 2], pos[c + 2]) - minZ) / cell), nz);
    const toZ = clampCell(Math.floor((Math.max(pos[a + 2], pos[b + 2], pos[c + 2]) - minZ) / cell), nz);
    for (let iz = fromZ; iz <= toZ; iz++) {
      for (let column = iz * nx + fromX; column <= iz * nx + toX; column++) {
        if (items) items[next[column]] = t;
        next[column]++;
      }
    }
  }
}

/** The smallest fraction of the line from `a` to `b` at which it meets a triangle, if that is less than `best`. */
export function gridSegmentHit(grid: TriangleGrid, a: Vec, b: Vec, best: number): number {
  const { box, minX, minZ, cell, nx, nz, start, items, stamp } = grid;
  const loX = Math.min(a.x, b.x);
  const hiX = Math.max(a.x, b.x);
  const loZ = Math.min(a.z, b.z);
  const hiZ = Math.max(a.z, b.z);
  if (hiX < box.min.x || loX > box.max.x || hiZ < box.min.z || loZ > box.max.z) return best;
  if (Math.max(a.y, b.y) < box.min.y || Math.min(a.y, b.y) > box.max.y) return best;
  if (++grid.run === 4294967295) {
    stamp.fill(0);
    grid.run = 1;
  }
  const { run } = grid;
  const fromX = clampCell(Math.floor((loX - minX) / cell), nx);
  const toX = clampCell(Math.floor((hiX - minX) / cell), nx);
  const fromZ = clampCell(Math.floor((loZ - minZ) / cell), nz);
  const toZ = clampCell(Math.floor((hiZ - minZ) / cell), nz);
  let nearest = best;
  for (let iz = fromZ; iz <= toZ; iz++) {
    // The columns of a row follow each other.
    const end = start[iz * nx + toX + 1];
    for (let i = start[iz * nx + fromX]; i < end; i++) {
      const triangle = items[i];
      if (stamp[triangle] === run) continue;
      stamp[triangle] = run;
      nearest = triangleHit(grid, triangle, a, b, nearest);
    }
  }
  return nearest;
}

/** Möller and Trumbore's test, from both sides. */
function triangleHit({ pos, idx }: TriangleGrid, triangle: number, a: Vec, b: Vec, best: number): number {
  const i = 3 * (idx ? idx[3 * triangle] : 3 * triangle);
  const j = 3 * (idx ? idx[3 * triangle + 1] : 3 * triangle + 1);
  const k = 3 * (idx ? idx[3 * triangle + 2] : 3 * triangle + 2);
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const dz = b.z - a.z;
  const e1x = pos[j] - pos[i];
  const e1y = pos[j + 1] - pos[i + 1];
  const e1z = pos[j + 2] - pos[i + 2];
  const e2x = pos[k] - pos[i];
  const e2y = pos[k + 1] - pos[i + 1];
  const e2z = pos[k + 2] - pos[i + 2];
  const px = dy * e2z - dz * e2y;
  const py = dz * e2x - dx * e2z;
  const pz = dx * e2y - dy * e2x;
  const det = e1x * px + e1y * py + e1z * pz;
  if (Math.abs(det) < 1e-12) return best;
  const sx = a.x - pos[i];
  const sy = a.y - pos[i + 1];
  const sz = a.z - pos[i + 2];
  const u = (sx * px + sy * py + sz * pz) / det;
  if (u < 0 || u > 1) return best;
  const qx = sy * e1z - sz * e1y;
  const qy = sz * e1x - sx * e1z;
  const qz = sx * e1y - sy * e1x;
  const v = (dx * qx + dy * qy + dz * qz) / det;
  if (v < 0 || u + v > 1) return best;
  const t = (e2x * qx + e2y * qy + e2z * qz) / det;
  return t >= 0 && t < best ? t : best;
}

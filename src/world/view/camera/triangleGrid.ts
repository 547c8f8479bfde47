import type { BufferGeometry } from "three";
import { clamp } from "../../../core/numbers";
import type { Vec } from "./cameraRecords";

/** The triangles of one shape, sorted into upright columns so that a line of sight meets only few of them. */
export interface TriangleGrid {
  box: { min: Vec; max: Vec };
  sphere: { center: Vec; radius: number };
  minX: number;
  minZ: number;
  cell: number;
  nx: number;
  nz: number;
  /** Column o holds `items` from `start[o]` up to before `start[o + 1]`. */
  start: Uint32Array;
  items: Uint32Array;
  pos: Float32Array;
  /** Three vertices for each triangle; without it they follow each other. */
  idx: ArrayLike<number> | null;
  /** The last query that looked at a triangle. */
  stamp: Uint32Array;
  run: number;
}

const trianglesPerColumn = 12;
const mostColumns = 160;

const clampCell = (i: number, n: number) => clamp(i, 0, n - 1);

export function buildTriangleGrid(geometry: BufferGeometry): TriangleGrid | null {
  const position = geometry.getAttribute("position");
  const count = position ? Math.floor((geometry.index?.count ?? position.count) / 3) : 0;
  if (count === 0) return null;
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  if (!geometry.boundingSphere) geometry.computeBoundingSphere();
  const { boundingBox: box, boundingSphere: sphere } = geometry;
  if (!box || !sphere || !Number.isFinite(sphere.radius)) return null;

  // Through the accessors: positions may be packed or interleaved.
  const pos = new Float32Array(position.count * 3);
  for (let i = 0; i < position.count; i++) pos.set([position.getX(i), position.getY(i), position.getZ(i)], i * 3);
  const idx = geometry.index?.array ?? null;
  const [width, depth] = [box.max.x - box.min.x, box.max.z - box.min.z];
  const cell = Math.max(0.01, Math.sqrt(width * depth * trianglesPerColumn / count), Math.max(width, depth) / mostColumns);
  const [nx, nz] = [Math.max(1, Math.ceil(width / cell)), Math.max(1, Math.ceil(depth / cell))];

  const grid: TriangleGrid = {
    box, sphere, minX: box.min.x, minZ: box.min.z, cell, nx, nz,
    start: new Uint32Array(nx * nz + 1), items: new Uint32Array(), pos, idx, stamp: new Uint32Array(count), run: 0,
  };
  fillColumns(grid, count);
  return grid;
}

function fillColumns(grid: TriangleGrid, count: number): void {
  const { pos, idx, minX, minZ, cell, nx, nz, start } = grid;
  const forColumns = (triangle: number, visit: (column: number) => void) => {
    const [a, b, c] = [0, 1, 2].map((k) => 3 * (idx ? idx[3 * triangle + k] : 3 * triangle + k));
    const column = (value: number, min: number, n: number) => clampCell(Math.floor((value - min) / cell), n);
    const [fromX, toX] = [Math.min(pos[a], pos[b], pos[c]), Math.max(pos[a], pos[b], pos[c])].map((x) => column(x, minX, nx));
    const [fromZ, toZ] = [Math.min(pos[a + 2], pos[b + 2], pos[c + 2]), Math.max(pos[a + 2], pos[b + 2], pos[c + 2])].map((z) => column(z, minZ, nz));
    for (let iz = fromZ; iz <= toZ; iz++) for (let ix = fromX; ix <= toX; ix++) visit(iz * nx + ix);
  };
  for (let t = 0; t < count; t++) forColumns(t, (column) => { start[column + 1]++; });
  for (let i = 1; i < start.length; i++) start[i] += start[i - 1];
  const items = grid.items = new Uint32Array(start[start.length - 1]);
  const next = start.slice(0, -1);
  for (let t = 0; t < count; t++) forColumns(t, (column) => { items[next[column]++] = t; });
}

/** The smallest fraction of the line from `a` to `b` at which it meets a triangle, if that is less than `best`. */
export function gridSegmentHit(grid: TriangleGrid, a: Vec, b: Vec, best: number): number {
  const { box, minX, minZ, cell, nx, nz, start, items, stamp } = grid;
  const [loX, hiX] = a.x < b.x ? [a.x, b.x] : [b.x, a.x];
  const [loZ, hiZ] = a.z < b.z ? [a.z, b.z] : [b.z, a.z];
  if (hiX < box.min.x || loX > box.max.x || hiZ < box.min.z || loZ > box.max.z) return best;
  if (Math.max(a.y, b.y) < box.min.y || Math.min(a.y, b.y) > box.max.y) return best;
  if (++grid.run === 4294967295) {
    stamp.fill(0);
    grid.run = 1;
  }
  const { run } = grid;
  const [fromX, toX] = [clampCell(Math.floor((loX - minX) / cell), nx), clampCell(Math.floor((hiX - minX) / cell), nx)];
  const [fromZ, toZ] = [clampCell(Math.floor((loZ - minZ) / cell), nz), clampCell(Math.floor((hiZ - minZ) / cell), nz)];
  let nearest = best;
  for (let iz = fromZ; iz <= toZ; iz++) {
    for (let i = start[iz * nx + fromX], end = start[iz * nx + toX + 1]; i < end; i++) {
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
  const [dx, dy, dz] = [b.x - a.x, b.y - a.y, b.z - a.z];
  const [e1x, e1y, e1z] = [pos[j] - pos[i], pos[j + 1] - pos[i + 1], pos[j + 2] - pos[i + 2]];
  const [e2x, e2y, e2z] = [pos[k] - pos[i], pos[k + 1] - pos[i + 1], pos[k + 2] - pos[i + 2]];
  const [px, py, pz] = [dy * e2z - dz * e2y, dz * e2x - dx * e2z, dx * e2y - dy * e2x];
  const det = e1x * px + e1y * py + e1z * pz;
  if (Math.abs(det) < 1e-12) return best;
  const [sx, sy, sz] = [a.x - pos[i], a.y - pos[i + 1], a.z - pos[i + 2]];
  const u = (sx * px + sy * py + sz * pz) / det;
  if (u < 0 || u > 1) return best;
  const [qx, qy, qz] = [sy * e1z - sz * e1y, sz * e1x - sx * e1z, sx * e1y - sy * e1x];
  const v = (dx * qx + dy * qy + dz * qz) / det;
  if (v < 0 || u + v > 1) return best;
  const t = (e2x * qx + e2y * qy + e2z * qz) / det;
  return t >= 0 && t < best ? t : best;
}

import { MeshoptSimplifier } from "meshoptimizer";
import { clamp } from "../../../src/core/numbers";
import { addVertex, emptyMesh, type Box, type Mesh, pointOf } from "./mesh";
import { normalAt, type Shape } from "./shapes";
import type { Point } from "./vectors";

interface Options {
  /** Edge of the cubes in which the surface is looked for, in metres: what is thinner gets lost. */
  cell: number;
  /** Number of triangles, roughly, to which the mesh is simplified. */
  triangles?: number;
  /** Whether the mesh's open edge stays in place when it is simplified. The surface is open where it leaves the box. */
  keepEdge?: boolean;
  /**
   * A value that changes along the surface, such as the share of a joint that bends it. Where it changes, more
   * triangles stay.
   */
  bendAt?: (at: Point) => number;
  /** How far in front of the surface free space is measured, in metres. The less there is, the darker the shade. */
  hollowM?: number;
}

/** Weight of `bendAt` against the surface's shape, when the mesh is simplified. */
const bendWeight = 0.12;

await MeshoptSimplifier.ready;

/**
 * The surface of a shape within a box, with smooth normals; shades are 0 in hollows and 1 where nothing stands before
 * the surface.
 */
export function polygonised(
  shape: Shape,
  { min, max }: Box,
  { cell, triangles, keepEdge = false, bendAt, hollowM = 0.06 }: Options,
): Mesh {
  // The grid is never symmetrical about 0: a vertex exactly on a figure's plane of symmetry would be missed by rays
  // along that plane.
  const from = min.map((value) => (Math.floor(value / cell) - 0.73) * cell);
  const counts = max.map((value, axis) => Math.ceil((value - from[axis]) / cell) + 2);
  const surface = surfaceNet(shape, from, counts, cell);
  const indices =
    triangles && surface.indices.length > triangles * 3
      ? simplified(surface, triangles * 3, keepEdge ? ["LockBorder"] : [], bendAt)
      : surface.indices;
  const mesh = emptyMesh();
  const used = new Map<number, number>();
  for (const index of indices) {
    let vertex = used.get(index);
    if (vertex === undefined) {
      const at = pointOf(surface.positions, index);
      const normal = normalAt(shape, at, cell * 0.25);
      const open =
        shape(at[0] + normal[0] * hollowM, at[1] + normal[1] * hollowM, at[2] + normal[2] * hollowM) / hollowM;
      vertex = addVertex(mesh, at, normal, clamp(open, 0, 1));
      used.set(index, vertex);
    }
    mesh.indices.push(vertex);
  }
  return mesh;
}

/** The same mesh with fewer triangles. It keeps all its vertices, and with them what else is known of each. */
export function fewer(mesh: Readonly<Mesh>, triangles: number): Mesh {
  const [indices] = MeshoptSimplifier.simplify(
    new Uint32Array(mesh.indices),
    new Float32Array(mesh.positions),
    3,
    3 * triangles,
    1,
    [],
  );
  return { ...mesh, indices: [...indices] };
}

/** Returns a mesh without the vertices that no triangle uses: with them, the box around it would be too large. */
export function compacted(mesh: Readonly<Mesh>): Mesh {
  const result = emptyMesh();
  const used = new Map<number, number>();
  for (const index of mesh.indices) {
    const vertex =
      used.get(index) ??
      addVertex(result, pointOf(mesh.positions, index), pointOf(mesh.normals, index), mesh.shades[index]);
    used.set(index, vertex);
    result.indices.push(vertex);
  }
  return result;
}

function simplified(
  { indices, positions }: ReturnType<typeof surfaceNet>,
  count: number,
  flags: "LockBorder"[],
  bendAt: Options["bendAt"],
): Uint32Array {
  if (!bendAt) return MeshoptSimplifier.simplify(indices, positions, 3, count, 1, flags)[0];
  const bends = Float32Array.from({ length: positions.length / 3 }, (_, vertex) => bendAt(pointOf(positions, vertex)));
  return MeshoptSimplifier.simplifyWithAttributes(
    indices,
    positions,
    3,
    bends,
    1,
    [bendWeight],
    null,
    count,
    1,
    flags,
  )[0];
}

/** One vertex in each cube that the surface passes, joined across each cube edge that it cuts. */
function surfaceNet(shape: Shape, from: readonly number[], [nx, ny, nz]: readonly number[], cell: number) {
  const at = (i: number, j: number, k: number) => (k * ny + j) * nx + i;
  const distances = new Float32Array(nx * ny * nz);
  for (let k = 0; k < nz; k++) {
    for (let j = 0; j < ny; j++) {
      for (let i = 0; i < nx; i++)
        distances[at(i, j, k)] = shape(from[0] + i * cell, from[1] + j * cell, from[2] + k * cell);
    }
  }
  const vertices = new Int32Array(distances.length).fill(-1);
  const positions: number[] = [];
  for (let k = 0; k < nz - 1; k++) {
    for (let j = 0; j < ny - 1; j++) {
      for (let i = 0; i < nx - 1; i++) {
        const middle = crossing((dx, dy, dz) => distances[at(i + dx, j + dy, k + dz)]);
        if (!middle) continue;
        vertices[at(i, j, k)] = positions.length / 3;
        positions.push(
          ...ontoSurface(
            shape,
            [from[0] + (i + middle[0]) * cell, from[1] + (j + middle[1]) * cell, from[2] + (k + middle[2]) * cell],
            cell,
          ),
        );
      }
    }
  }
  const indices: number[] = [];
  const quad = (a: number, b: number, c: number, d: number, turned: boolean) => {
    if (Math.min(a, b, c, d) < 0) return;
    if (turned) indices.push(a, c, b, a, d, c);
    else indices.push(a, b, c, a, c, d);
  };
  for (let k = 1; k < nz - 1; k++) {
    for (let j = 1; j < ny - 1; j++) {
      for (let i = 1; i < nx - 1; i++) {
        const inside = distances[at(i, j, k)] < 0;
        const vertex = (dx: number, dy: number, dz: number) => vertices[at(i - dx, j - dy, k - dz)];
        if (inside !== distances[at(i + 1, j, k)] < 0)
          quad(vertex(0, 1, 1), vertex(0, 0, 1), vertex(0, 0, 0), vertex(0, 1, 0), !inside);
        if (inside !== distances[at(i, j + 1, k)] < 0)
          quad(vertex(1, 0, 1), vertex(1, 0, 0), vertex(0, 0, 0), vertex(0, 0, 1), !inside);
        if (inside !== distances[at(i, j, k + 1)] < 0)
          quad(vertex(1, 1, 0), vertex(0, 1, 0), vertex(0, 0, 0), vertex(1, 0, 0), !inside);
      }
    }
  }
  return { positions: new Float32Array(positions), indices: new Uint32Array(indices) };
}

/**
 * Mean of the points where the surface cuts the twelve edges of a cube, in cube widths; undefined when it cuts none.
 */
function crossing(distance: (dx: number, dy: number, dz: number) => number): Point | undefined {
  let [x, y, z, count] = [0, 0, 0, 0];
  for (let corner = 0; corner < 8; corner++) {
    const [i, j, k] = [corner & 1, (corner >> 1) & 1, corner >> 2];
    const here = distance(i, j, k);
    for (let axis = 0; axis < 3; axis++) {
      if ((corner >> axis) & 1) continue;
      const [di, dj, dk] = [axis === 0 ? 1 : 0, axis === 1 ? 1 : 0, axis === 2 ? 1 : 0];
      const there = distance(i + di, j + dj, k + dk);
      if (here < 0 === there < 0) continue;
      const share = here / (here - there);
      x += i + di * share;
      y += j + dj * share;
      z += k + dk * share;
      count++;
    }
  }
  return count > 0 ? [x / count, y / count, z / count] : undefined;
}

function ontoSurface(shape: Shape, start: Point, cell: number): Point {
  let at = start;
  for (let step = 0; step < 3; step++) {
    const out = normalAt(shape, at, cell * 0.25);
    const distance = clamp(shape(...at), -cell * 0.6, cell * 0.6);
    at = [at[0] - out[0] * distance, at[1] - out[1] * distance, at[2] - out[2] * distance];
  }
  return at;
}

import { type BufferGeometry, Euler, Matrix4, Quaternion, Vector3 } from "three";
import { cross, minus, plus, type Point, times, unit } from "./vectors";

/**
 * Triangles in metres. Three numbers a vertex in `positions` and `normals`, one in `shades`: its place on the colour
 * ramp, 0 to 1.
 */
export interface Mesh {
  positions: number[];
  normals: number[];
  indices: number[];
  shades: number[];
}

export const emptyMesh = (): Mesh => ({ positions: [], normals: [], indices: [], shades: [] });

export function addVertex(mesh: Mesh, position: Point, normal: Point, shade = 0.5): number {
  mesh.positions.push(...position);
  mesh.normals.push(...normal);
  return mesh.shades.push(shade) - 1;
}

export function joined(...meshes: readonly Readonly<Mesh>[]): Mesh {
  const all = emptyMesh();
  for (const mesh of meshes) {
    const first = all.shades.length;
    // Numbers are pushed one by one: as arguments of a single call, a long list would overflow the stack.
    for (const value of mesh.positions) all.positions.push(value);
    for (const value of mesh.normals) all.normals.push(value);
    for (const value of mesh.shades) all.shades.push(value);
    for (const index of mesh.indices) all.indices.push(first + index);
  }
  return all;
}

export const triangleCount = (...meshes: readonly Readonly<Mesh>[]): number =>
  meshes.reduce((sum, { indices }) => sum + indices.length / 3, 0);

/** Returns the mesh with new shades, one for each vertex. */
export function shaded(
  mesh: Readonly<Mesh>,
  shadeAt: (position: Point, normal: Point, vertex: number) => number,
): Mesh {
  return {
    ...mesh,
    shades: mesh.shades.map((_, vertex) =>
      shadeAt(pointOf(mesh.positions, vertex), pointOf(mesh.normals, vertex), vertex),
    ),
  };
}

/**
 * Cuts a mesh in two where `side` changes from below 0 to above: patches of a coat stay crisp, though each triangle
 * gets one colour.
 */
export function divided(
  mesh: Readonly<Mesh>,
  side: (place: Point, vertex: number) => number,
): [below: Mesh, above: Mesh] {
  const halves = [emptyMesh(), emptyMesh()] as const;
  const sides = mesh.shades.map((_, vertex) => side(pointOf(mesh.positions, vertex), vertex));
  const made = new Map<string, number>();
  const once = (key: string, make: () => number) => {
    const known = made.get(key) ?? make();
    made.set(key, known);
    return known;
  };
  const own = (half: 0 | 1, vertex: number) =>
    once(`${half} ${vertex}`, () =>
      addVertex(halves[half], pointOf(mesh.positions, vertex), pointOf(mesh.normals, vertex), mesh.shades[vertex]),
    );
  const onBorder = (half: 0 | 1, a: number, b: number) =>
    once(`${half} ${Math.min(a, b)} ${Math.max(a, b)}`, () => {
      const share = sides[a] / (sides[a] - sides[b]);
      const mixed = (numbers: readonly number[]): Point =>
        plus(times(pointOf(numbers, a), 1 - share), times(pointOf(numbers, b), share));
      return addVertex(
        halves[half],
        mixed(mesh.positions),
        unit(mixed(mesh.normals)),
        mesh.shades[a] * (1 - share) + mesh.shades[b] * share,
      );
    });
  for (let i = 0; i < mesh.indices.length; i += 3) {
    const corners = mesh.indices.slice(i, i + 3);
    for (const half of [0, 1] as const) {
      const isIn = (vertex: number) => sides[vertex] >= 0 === (half === 1);
      const outline = corners.flatMap((corner, k) => {
        const next = corners[(k + 1) % 3];
        return [
          ...(isIn(corner) ? [own(half, corner)] : []),
          ...(isIn(corner) !== isIn(next) ? [onBorder(half, corner, next)] : []),
        ];
      });
      for (let k = 2; k < outline.length; k++) halves[half].indices.push(outline[0], outline[k - 1], outline[k]);
    }
  }
  return [...halves];
}

/** A geometry of three.js, such as a box or a lathe, moved by `place`. */
export function meshOf(geometry: BufferGeometry, place?: Matrix4): Mesh {
  const moved = place ? geometry.clone().applyMatrix4(place) : geometry;
  const { position, normal } = moved.attributes;
  return {
    positions: [...position.array],
    normals: [...normal.array],
    indices: moved.index ? [...moved.index.array] : [...Array(position.count).keys()],
    shades: Array<number>(position.count).fill(0.5),
  };
}

interface Placement {
  at?: Point;
  /** Radians around X, Y and Z. */
  turned?: Point;
  scaled?: number | Point;
}

export function placed({ at = [0, 0, 0], turned = [0, 0, 0], scaled = 1 }: Placement): Matrix4 {
  const scale = typeof scaled === "number" ? new Vector3(scaled, scaled, scaled) : new Vector3(...scaled);
  return new Matrix4().compose(new Vector3(...at), new Quaternion().setFromEuler(new Euler(...turned, "YXZ")), scale);
}

/** Builds a round body along a line, open at its ends: trunk, branch, pole. `radii` has one radius for each point. */
export function tube(points: readonly Point[], radii: readonly number[], sides = 6): Mesh {
  const mesh = emptyMesh();
  const ring = sides + 1;
  points.forEach((point, i) => {
    const along = unit(minus(points[Math.min(i + 1, points.length - 1)], points[Math.max(i - 1, 0)]));
    // A direction in which nothing grows or stands: along it, the two directions across would vanish.
    const side = unit(cross(along, [0.13, 0.02, 0.99]));
    const front = cross(along, side);
    for (let corner = 0; corner <= sides; corner++) {
      const turn = (corner / sides) * 2 * Math.PI;
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
      const out: Point = [
        side[0] * cos + front[0] * sin,
        side[1] * cos + front[1] * sin,
        side[2] * cos + front[2] * sin,
      ];
      addVertex(mesh, [point[0] + out[0] * radii[i], point[1] + out[1] * radii[i], point[2] + out[2] * radii[i]], out);
    }
  });
  for (let row = 0; row < points.length - 1; row++) {
    for (let corner = 0; corner < sides; corner++) {
      const at = row * ring + corner;
      mesh.indices.push(at, at + 1, at + ring, at + 1, at + ring + 1, at + ring);
    }
  }
  return mesh;
}

export interface Box {
  min: Point;
  max: Point;
}

export function boxOf(meshes: readonly Readonly<Mesh>[]): Box {
  const [min, max] = [
    [Infinity, Infinity, Infinity],
    [-Infinity, -Infinity, -Infinity],
  ] as [[number, number, number], [number, number, number]];
  for (const { positions } of meshes) {
    positions.forEach((value, i) => {
      min[i % 3] = Math.min(min[i % 3], value);
      max[i % 3] = Math.max(max[i % 3], value);
    });
  }
  return { min, max };
}

/**
 * Stretches and moves a mesh from one box into another: a simple form must fill the box of the full one, or it would
 * jump when one replaces the other.
 */
export function fitted(mesh: Readonly<Mesh>, from: Box, to: Box): Mesh {
  const stretch = from.min.map((low, axis) => (to.max[axis] - to.min[axis]) / (from.max[axis] - low || 1));
  return {
    ...mesh,
    positions: mesh.positions.map((value, i) => to.min[i % 3] + (value - from.min[i % 3]) * stretch[i % 3]),
  };
}

export const pointOf = (numbers: ArrayLike<number>, index: number): Point => [
  numbers[index * 3],
  numbers[index * 3 + 1],
  numbers[index * 3 + 2],
];

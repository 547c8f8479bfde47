import { InstancedMesh, Matrix4, Mesh, Vector3, type BufferGeometry, type Object3D, type Scene } from "three";
import { distance, type Vec } from "./cameraRecords";
import { buildTriangleGrid, gridSegmentHit, type TriangleGrid } from "./triangleGrid";

/** Names of the scene's groups that can hide a rider. */
export const sightGroups: readonly string[] = ["vegetation", "city", "buildings", "decor", "wahrzeichen"];

/** Lower things never stand between a camera and a rider. */
const leastHeightM = 2.5;

const inverse = new Matrix4();
const world = new Matrix4();
const instance = new Matrix4();
const center = new Vector3();
const localA = new Vector3();
const localB = new Vector3();
const meshA = new Vector3();
const meshB = new Vector3();

/** Length of a matrix's longest axis; `offset` counts through an array of matrices. */
function maxAxisScale(m: ArrayLike<number>, offset = 0): number {
  return Math.max(...[0, 4, 8].map((column) => Math.hypot(m[offset + column], m[offset + column + 1], m[offset + column + 2])));
}

const heightScale = (m: ArrayLike<number>, offset = 0) => Math.hypot(m[offset + 4], m[offset + 5], m[offset + 6]);

function segmentDistSq(p: Vec, a: Vec, b: Vec): number {
  const [dx, dy, dz] = [b.x - a.x, b.y - a.y, b.z - a.z];
  const lengthSq = dx * dx + dy * dy + dz * dz;
  const t = lengthSq > 0 ? Math.min(1, Math.max(0, ((p.x - a.x) * dx + (p.y - a.y) * dy + (p.z - a.z) * dz) / lengthSq)) : 0;
  return (a.x + dx * t - p.x) ** 2 + (a.y + dy * t - p.y) ** 2 + (a.z + dz * t - p.z) ** 2;
}

/** Finds the first piece of scenery between two places. */
export class SightTester {
  readonly #grids = new WeakMap<BufferGeometry, TriangleGrid | null>();

  constructor(private readonly scene: Scene | Object3D, private readonly groups: readonly string[] = sightGroups) {}

  /** Its distance from `a` in metres, infinite when the view is free. */
  hit(a: Vec, b: Vec): number {
    let best = 1;
    for (const group of this.scene.children) {
      if (this.groups.includes(group.name)) best = this.#visibleHit(group, a, b, best);
    }
    return best < 1 ? best * distance(a, b) : Infinity;
  }

  grid(geometry: BufferGeometry): TriangleGrid | null {
    let grid = this.#grids.get(geometry);
    if (grid === undefined) this.#grids.set(geometry, grid = buildTriangleGrid(geometry));
    return grid;
  }

  #visibleHit(object: Object3D, a: Vec, b: Vec, best: number): number {
    if (!object.visible) return best;
    let nearest = object instanceof Mesh ? this.#meshHit(object as Mesh, a, b, best) : best;
    for (const child of object.children) nearest = this.#visibleHit(child, a, b, nearest);
    return nearest;
  }

  #meshHit(mesh: Mesh, a: Vec, b: Vec, best: number): number {
    const material = Array.isArray(mesh.material) ? mesh.material[0] : mesh.material;
    const grid = material && !material.transparent && material.visible ? this.grid(mesh.geometry) : null;
    if (!grid) return best;
    const { elements } = mesh.matrixWorld;
    const heightM = (grid.box.max.y - grid.box.min.y) * heightScale(elements);
    if (mesh instanceof InstancedMesh) return this.#instancesHit(mesh, grid, heightM, a, b, best);
    if (heightM < leastHeightM) return best;
    center.copy(grid.sphere.center as Vector3).applyMatrix4(mesh.matrixWorld);
    if (segmentDistSq(center, a, b) > (grid.sphere.radius * maxAxisScale(elements)) ** 2) return best;
    return localHit(grid, mesh.matrixWorld, a, b, best);
  }

  #instancesHit(mesh: InstancedMesh, grid: TriangleGrid, heightM: number, a: Vec, b: Vec, best: number): number {
    inverse.copy(mesh.matrixWorld).invert();
    meshA.set(a.x, a.y, a.z).applyMatrix4(inverse);
    meshB.set(b.x, b.y, b.z).applyMatrix4(inverse);
    const m = mesh.instanceMatrix.array;
    const { center: c, radius } = grid.sphere;
    const [loX, hiX, loZ, hiZ] = [Math.min(meshA.x, meshB.x), Math.max(meshA.x, meshB.x), Math.min(meshA.z, meshB.z), Math.max(meshA.z, meshB.z)];
    const isFar = (x: number, z: number, r: number) => x < loX - r || x > hiX + r || z < loZ - r || z > hiZ + r;
    let nearest = best;
    for (let i = 0, o = 0; i < mesh.count; i++, o += 16) {
      const x = m[o] * c.x + m[o + 4] * c.y + m[o + 8] * c.z + m[o + 12];
      const z = m[o + 2] * c.x + m[o + 6] * c.y + m[o + 10] * c.z + m[o + 14];
      // Most of a forest ends here, before any square root.
      if (isFar(x, z, 40 * radius) || heightM * heightScale(m, o) < leastHeightM) continue;
      const reach = radius * maxAxisScale(m, o);
      if (isFar(x, z, reach)) continue;
      center.set(x, m[o + 1] * c.x + m[o + 5] * c.y + m[o + 9] * c.z + m[o + 13], z);
      if (segmentDistSq(center, meshA, meshB) > reach ** 2) continue;
      instance.fromArray(m, o);
      nearest = localHit(grid, world.multiplyMatrices(mesh.matrixWorld, instance), a, b, nearest);
    }
    return nearest;
  }
}

function localHit(grid: TriangleGrid, matrix: Matrix4, a: Vec, b: Vec, best: number): number {
  inverse.copy(matrix).invert();
  localA.set(a.x, a.y, a.z).applyMatrix4(inverse);
  localB.set(b.x, b.y, b.z).applyMatrix4(inverse);
  return gridSegmentHit(grid, localA, localB, best);
}

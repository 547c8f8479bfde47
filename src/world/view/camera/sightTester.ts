import { InstancedMesh, Matrix4, Mesh, Vector3, type Box3, type BufferGeometry, type Object3D, type Scene, type Sphere } from "three";
import { StepRunner, type Steps } from "../../../core/steps";
import type { SightData } from "../../landscape/buildSite";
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

/** Length of a matrix's longest axis; `o` counts through an array of matrices. */
function maxAxisScale(m: ArrayLike<number>, o = 0): number {
  return Math.sqrt(Math.max(m[o] ** 2 + m[o + 1] ** 2 + m[o + 2] ** 2, m[o + 4] ** 2 + m[o + 5] ** 2 + m[o + 6] ** 2, m[o + 8] ** 2 + m[o + 9] ** 2 + m[o + 10] ** 2));
}

const heightScale = (m: ArrayLike<number>, o = 0) => Math.sqrt(m[o + 4] ** 2 + m[o + 5] ** 2 + m[o + 6] ** 2);

function segmentDistSq(p: Vec, a: Vec, b: Vec): number {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const dz = b.z - a.z;
  const lengthSq = dx * dx + dy * dy + dz * dz;
  const t = lengthSq > 0 ? Math.min(1, Math.max(0, ((p.x - a.x) * dx + (p.y - a.y) * dy + (p.z - a.z) * dz) / lengthSq)) : 0;
  return (a.x + dx * t - p.x) ** 2 + (a.y + dy * t - p.y) ** 2 + (a.z + dz * t - p.z) ** 2;
}

const isBeside = (a: number, b: number, min: number, max: number) => Math.max(a, b) < min || Math.min(a, b) > max;

/** What of an object hides the rider: the shape that stands for it, or else its own, as long as that is solid. */
function shapeOf(object: Object3D): BufferGeometry | null | undefined {
  const { sight }: SightData = object.userData;
  if (sight !== undefined || !(object instanceof Mesh)) return sight;
  const { material, geometry } = object as Mesh;
  const first = Array.isArray(material) ? material[0] : material;
  return first && !first.transparent && first.visible ? geometry : undefined;
}

/** Whether the objects below one count for themselves. */
const isOpen = ({ userData }: { userData: SightData }) => userData.sight === undefined;

/** Finds the first piece of scenery between two places. It looks through everything whose triangles aren't sorted yet. */
export class SightTester {
  /** Null for what has no triangles. */
  readonly #grids = new WeakMap<BufferGeometry, TriangleGrid | null>();
  readonly #bounds = new WeakMap<Object3D, Box3>();
  /** The camera looked through them, since nobody had prepared them. */
  readonly #missed = new Set<BufferGeometry>();
  #catchingUp: StepRunner | undefined;
  /** How far along the line the nearest hit is, from 0 to 1. Handed from object to object, this number would be garbage each time. */
  readonly #nearest = new Float64Array(1);

  constructor(private readonly scene: Scene | Object3D, private readonly groups: readonly string[] = sightGroups) {}

  /** Its distance from `a` in metres, infinite when the view is free. */
  hit(a: Vec, b: Vec): number {
    this.#nearest[0] = 1;
    for (const group of this.scene.children) {
      if (!this.groups.includes(group.name)) continue;
      const bounds = this.#bounds.get(group);
      if (bounds && (isBeside(a.x, b.x, bounds.min.x, bounds.max.x) || isBeside(a.z, b.z, bounds.min.z, bounds.max.z))) continue;
      this.#look(group, a, b);
    }
    const [best] = this.#nearest;
    return best < 1 ? best * distance(a, b) : Infinity;
  }

  /** Sorts the triangles of all that can hide a rider in one of the scene's groups. `bounds`, in the world, are for groups that stay within them. */
  *prepare(group: Object3D, bounds?: Box3): Steps {
    if (!this.groups.includes(group.name)) return;
    if (bounds) this.#bounds.set(group, bounds);
    yield* this.#prepareBelow(group);
  }

  /** The same for all that is in the scene. */
  *prepareScene(): Steps {
    for (const group of this.scene.children) yield* this.prepare(group);
  }

  /** Prepares what it had to look through, for groups that grow without telling. */
  work(deadlineMs: number): void {
    if (this.#missed.size === 0) return;
    this.#catchingUp ??= new StepRunner(this.#catchUp());
    if (this.#catchingUp.runUntil(deadlineMs)) this.#catchingUp = undefined;
  }

  *#prepareBelow(object: Object3D): Steps {
    const shape = shapeOf(object);
    if (shape) yield* this.#sort(shape);
    if (isOpen(object)) for (const child of object.children) yield* this.#prepareBelow(child);
  }

  *#catchUp(): Steps {
    for (const shape of this.#missed) {
      yield* this.#sort(shape);
      this.#missed.delete(shape);
    }
  }

  *#sort(shape: BufferGeometry): Steps {
    if (this.#grids.has(shape)) return;
    let grid: TriangleGrid | null = null;
    try {
      grid = yield* buildTriangleGrid(shape);
    } catch (error) {
      console.error("The camera looks through a broken shape", error);
    }
    this.#grids.set(shape, grid);
  }

  #look(object: Object3D, a: Vec, b: Vec): void {
    if (!object.visible) return;
    const shape = shapeOf(object);
    if (shape) this.#lookAt(object, shape, a, b);
    if (isOpen(object)) for (const child of object.children) this.#look(child, a, b);
  }

  #lookAt(object: Object3D, shape: BufferGeometry, a: Vec, b: Vec): void {
    const { matrixWorld } = object;
    const many = object instanceof InstancedMesh ? object : undefined;
    // Whatever was drawn has one. Instances that are never culled may have moved since.
    const sphere = many ? many.frustumCulled ? many.boundingSphere : null : shape.boundingSphere;
    if (sphere && !isNear(sphere, matrixWorld, a, b)) return;
    const grid = this.#grids.get(shape);
    if (grid === undefined) this.#missed.add(shape);
    if (!grid) return;
    const nearest = this.#nearest;
    if (many) lookAtInstances(many, grid, a, b, nearest);
    else if (heightOf(grid, matrixWorld) >= leastHeightM) nearest[0] = localHit(grid, matrixWorld, a, b, nearest[0]);
  }
}

function isNear(sphere: Sphere, matrix: Matrix4, a: Vec, b: Vec): boolean {
  return segmentDistSq(center.copy(sphere.center).applyMatrix4(matrix), a, b) <= (sphere.radius * maxAxisScale(matrix.elements)) ** 2;
}

const heightOf = ({ box: { min, max } }: TriangleGrid, { elements }: Matrix4) => (max.y - min.y) * heightScale(elements);

/** Also writes down the hit: a dozen kinds of plants are asked in each frame. */
function lookAtInstances({ matrixWorld, instanceMatrix: { array: m }, count }: InstancedMesh, grid: TriangleGrid, a: Vec, b: Vec, nearest: Float64Array): void {
  const heightM = heightOf(grid, matrixWorld);
  inverse.copy(matrixWorld).invert();
  meshA.set(a.x, a.y, a.z).applyMatrix4(inverse);
  meshB.set(b.x, b.y, b.z).applyMatrix4(inverse);
  const { center: c, radius } = grid.sphere;
  for (let i = 0, o = 0; i < count; i++, o += 16) {
    const x = m[o] * c.x + m[o + 4] * c.y + m[o + 8] * c.z + m[o + 12];
    const z = m[o + 2] * c.x + m[o + 6] * c.y + m[o + 10] * c.z + m[o + 14];
    // Most of a forest ends here, before any square root.
    if (isFar(x, z, 40 * radius) || heightM * heightScale(m, o) < leastHeightM) continue;
    const reach = radius * maxAxisScale(m, o);
    if (isFar(x, z, reach)) continue;
    center.set(x, m[o + 1] * c.x + m[o + 5] * c.y + m[o + 9] * c.z + m[o + 13], z);
    if (segmentDistSq(center, meshA, meshB) > reach ** 2) continue;
    nearest[0] = localHit(grid, world.multiplyMatrices(matrixWorld, instance.fromArray(m, o)), a, b, nearest[0]);
  }
}

/** Whether a place is further than `r` from the box around the line between `meshA` and `meshB`. */
function isFar(x: number, z: number, r: number): boolean {
  return isBeside(meshA.x, meshB.x, x - r, x + r) || isBeside(meshA.z, meshB.z, z - r, z + r);
}

function localHit(grid: TriangleGrid, matrix: Matrix4, a: Vec, b: Vec, best: number): number {
  inverse.copy(matrix).invert();
  localA.set(a.x, a.y, a.z).applyMatrix4(inverse);
  localB.set(b.x, b.y, b.z).applyMatrix4(inverse);
  return gridSegmentHit(grid, localA, localB, best);
}

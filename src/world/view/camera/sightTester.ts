import {
  InstancedMesh,
  Matrix4,
  Mesh,
  Vector3,
  type Box3,
  type BufferGeometry,
  type Object3D,
  type Scene,
  type Sphere,
} from "three";
import { StepRunner, type Steps } from "../../../core/steps";
import type { SightData } from "../../landscape/buildSite";
import { distance, type Vec } from "./cameraRecords";
import { buildTriangleGrid, gridSegmentHit, type TriangleGrid } from "./triangleGrid";

/** Names of the scene's groups that can hide a rider. */
export const sightGroups: readonly string[] = ["vegetation", "city", "buildings", "decor", "wahrzeichen"];

/** Least height of things that can stand between a camera and a rider. */
const leastHeightM = 2.5;

/** Objects this near to a line of sight are remembered for the next lines, until one leaves that room. */
const roomM = 2;
/**
 * Number of lines that the remembered objects serve, with two lines in each frame. It is small, since boats and trams
 * come nearer.
 */
const mostQuestions = 16;

/** A mesh, or one instance of it, that may cross the line. */
interface Candidate {
  object: Mesh;
  grid: TriangleGrid;
  instance: number;
  version: number;
}

const inverse = new Matrix4();
const world = new Matrix4();
const place = new Matrix4();
const center = new Vector3();
const localA = new Vector3();
const localB = new Vector3();
const meshA = new Vector3();
const meshB = new Vector3();

/** Length of a matrix's longest axis. `o` is where it begins in an array of matrices. */
function maxAxisScale(m: ArrayLike<number>, o = 0): number {
  return Math.sqrt(
    Math.max(
      m[o] ** 2 + m[o + 1] ** 2 + m[o + 2] ** 2,
      m[o + 4] ** 2 + m[o + 5] ** 2 + m[o + 6] ** 2,
      m[o + 8] ** 2 + m[o + 9] ** 2 + m[o + 10] ** 2,
    ),
  );
}

const heightScale = (m: ArrayLike<number>, o = 0) => Math.sqrt(m[o + 4] ** 2 + m[o + 5] ** 2 + m[o + 6] ** 2);

function segmentDistSq(p: Vec, a: Vec, b: Vec): number {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const dz = b.z - a.z;
  const lengthSq = dx * dx + dy * dy + dz * dz;
  const t =
    lengthSq > 0 ? Math.min(1, Math.max(0, ((p.x - a.x) * dx + (p.y - a.y) * dy + (p.z - a.z) * dz) / lengthSq)) : 0;
  return (a.x + dx * t - p.x) ** 2 + (a.y + dy * t - p.y) ** 2 + (a.z + dz * t - p.z) ** 2;
}

const isBeside = (a: number, b: number, min: number, max: number) => Math.max(a, b) < min || Math.min(a, b) > max;

/**
 * The shape by which an object hides the rider: the one that stands for it in `userData`, or else its own if it is
 * solid.
 */
function shapeOf(object: Object3D): BufferGeometry | null | undefined {
  const { sight }: SightData = object.userData;
  if (sight !== undefined || !(object instanceof Mesh)) return sight;
  const { material, geometry } = object as Mesh;
  const first = Array.isArray(material) ? material[0] : material;
  return first && !first.transparent && first.visible ? geometry : undefined;
}

/** Whether the children of an object count for themselves, since no shape stands for them. */
const isOpen = ({ userData }: { userData: SightData }) => userData.sight === undefined;

/**
 * Finds the first piece of scenery between two places. It looks through everything whose triangles aren't sorted yet.
 */
export class SightTester {
  /** Sorted triangles of each shape, null for one without triangles. */
  readonly #grids = new WeakMap<BufferGeometry, TriangleGrid | null>();
  readonly #bounds = new WeakMap<Object3D, Box3>();
  /** Shapes that the camera looked through, since nobody had prepared them. */
  readonly #missed = new Set<BufferGeometry>();
  #catchingUp: StepRunner | undefined;
  /**
   * How far along the line the nearest hit is, from 0 to 1. Kept in an array, since a plain number handed from object
   * to object would be garbage each time.
   */
  readonly #nearest = new Float64Array(1);
  /** Objects near the line between `#from` and `#to`. Only the first `#found` of them count. */
  readonly #candidates: Candidate[] = [];
  #found = 0;
  readonly #from = new Vector3();
  readonly #to = new Vector3();
  #questionsLeft = 0;

  constructor(
    private readonly scene: Scene | Object3D,
    private readonly groups: readonly string[] = sightGroups,
  ) {}

  /** Distance from `a` to the first thing on the way to `b`, in metres; infinite when the view is free. */
  hit(a: Vec, b: Vec): number {
    if (this.#questionsLeft-- <= 0 || !this.#isInRoom(a, b)) this.#lookAround(a, b);
    this.#nearest[0] = 1;
    for (let i = 0; i < this.#found; i++) meet(this.#candidates[i], a, b, this.#nearest);
    const [best] = this.#nearest;
    return best < 1 ? best * distance(a, b) : Infinity;
  }

  /**
   * Sorts the triangles of all that can hide a rider in one of the scene's groups. `bounds`, in the world, are for
   * groups that stay within them.
   */
  *prepare(group: Object3D, bounds?: Box3): Steps {
    if (!this.groups.includes(group.name)) return;
    if (bounds) this.#bounds.set(group, bounds);
    yield* this.#prepareBelow(group);
  }

  /** Prepares all groups of the scene. */
  *prepareScene(): Steps {
    for (const group of this.scene.children) yield* this.prepare(group);
  }

  /** Prepares the shapes that the camera had to look through, as in groups that have grown since they were prepared. */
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

  /**
   * Whether the remembered objects serve for this line, too. They don't once instances of a mesh have moved, as plants
   * do when the rider moves on.
   */
  #isInRoom(a: Vec, b: Vec): boolean {
    if (distance(a, this.#from) > roomM || distance(b, this.#to) > roomM) return false;
    for (let i = 0; i < this.#found; i++)
      if (this.#candidates[i].version !== versionOf(this.#candidates[i].object)) return false;
    return true;
  }

  #lookAround(a: Vec, b: Vec): void {
    this.#found = 0;
    this.#questionsLeft = mostQuestions - 1;
    this.#from.copy(a);
    this.#to.copy(b);
    for (const group of this.scene.children) {
      if (!this.groups.includes(group.name)) continue;
      const bounds = this.#bounds.get(group);
      if (
        bounds &&
        (isBeside(a.x, b.x, bounds.min.x - roomM, bounds.max.x + roomM) ||
          isBeside(a.z, b.z, bounds.min.z - roomM, bounds.max.z + roomM))
      )
        continue;
      this.#look(group, a, b);
    }
  }

  #look(object: Object3D, a: Vec, b: Vec): void {
    if (!object.visible) return;
    const shape = shapeOf(object);
    if (shape) this.#lookAt(object as Mesh, shape, a, b);
    if (isOpen(object)) for (const child of object.children) this.#look(child, a, b);
  }

  #lookAt(object: Mesh, shape: BufferGeometry, a: Vec, b: Vec): void {
    const { matrixWorld } = object;
    const many = object instanceof InstancedMesh ? object : undefined;
    // Whatever was drawn has a bounding sphere. That of instances which are never culled may be out of date.
    const sphere = many ? (many.frustumCulled ? many.boundingSphere : null) : shape.boundingSphere;
    if (sphere && !isNear(sphere, matrixWorld, a, b, roomM)) return;
    const grid = this.#grids.get(shape);
    if (grid === undefined) {
      this.#missed.add(shape);
      this.#questionsLeft = 0;
    }
    if (!grid) return;
    if (many) this.#lookAtInstances(many, grid, a, b);
    else if (heightOf(grid, matrixWorld) >= leastHeightM) this.#note(object, grid, -1);
  }

  #lookAtInstances(many: InstancedMesh, grid: TriangleGrid, a: Vec, b: Vec): void {
    const {
      matrixWorld,
      instanceMatrix: { array: m },
      count,
    } = many;
    const heightM = heightOf(grid, matrixWorld);
    const room = roomM / heightScale(matrixWorld.elements);
    inverse.copy(matrixWorld).invert();
    meshA.set(a.x, a.y, a.z).applyMatrix4(inverse);
    meshB.set(b.x, b.y, b.z).applyMatrix4(inverse);
    const { center: c, radius } = grid.sphere;
    for (let i = 0, o = 0; i < count; i++, o += 16) {
      const x = m[o] * c.x + m[o + 4] * c.y + m[o + 8] * c.z + m[o + 12];
      const z = m[o + 2] * c.x + m[o + 6] * c.y + m[o + 10] * c.z + m[o + 14];
      // Most of a forest ends here, before any square root.
      if (isFar(x, z, 40 * radius + room) || heightM * heightScale(m, o) < leastHeightM) continue;
      const reach = radius * maxAxisScale(m, o) + room;
      if (isFar(x, z, reach)) continue;
      center.set(x, m[o + 1] * c.x + m[o + 5] * c.y + m[o + 9] * c.z + m[o + 13], z);
      if (segmentDistSq(center, meshA, meshB) <= reach ** 2) this.#note(many, grid, i);
    }
  }

  #note(object: Mesh, grid: TriangleGrid, instance: number): void {
    const version = versionOf(object);
    const candidate = (this.#candidates[this.#found++] ??= { object, grid, instance, version });
    candidate.object = object;
    candidate.grid = grid;
    candidate.instance = instance;
    candidate.version = version;
  }
}

/** A number that changes when the instances of a mesh have moved. */
const versionOf = (object: Mesh | InstancedMesh): number =>
  "instanceMatrix" in object ? object.instanceMatrix.version : 0;

function isNear(sphere: Sphere, matrix: Matrix4, a: Vec, b: Vec, moreM: number): boolean {
  return (
    segmentDistSq(center.copy(sphere.center).applyMatrix4(matrix), a, b) <=
    (sphere.radius * maxAxisScale(matrix.elements) + moreM) ** 2
  );
}

const heightOf = ({ box: { min, max } }: TriangleGrid, { elements }: Matrix4) =>
  (max.y - min.y) * heightScale(elements);

/** Updates `nearest` if the line meets the object nearer than all before. */
function meet({ object, grid, instance }: Candidate, a: Vec, b: Vec, nearest: Float64Array): void {
  const { matrixWorld } = object;
  world.copy(matrixWorld);
  if (instance >= 0) world.multiply(place.fromArray((object as InstancedMesh).instanceMatrix.array, 16 * instance));
  if (isNear(grid.sphere, world, a, b, 0)) nearest[0] = localHit(grid, world, a, b, nearest[0]);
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

import { type BufferGeometry, InstancedMesh, Mesh, type Object3D, Sphere, type Vector3 } from "three";

/** What lies on this layer alone is left out of mirrors: the rider's camera sees it, a mirror's doesn't. */
export const unmirroredLayer = 1;

/** What a mesh may have in its `userData` for mirrors. */
export interface MirrorData {
  /** The plainer shape that mirrors show in its place. */
  mirrored?: BufferGeometry;
  /** Metres from the camera within which everything lies that the mesh draws. Water further away doesn't mirror it. */
  withinM?: number;
}

/** Meshes that look plainer in mirrors, and are left out where they can't be seen. */
export class MirroredForms {
  readonly #meshes: (Mesh | InstancedMesh)[] = [];
  readonly #own: BufferGeometry[] = [];
  readonly #shown: boolean[] = [];
  readonly #left: Object3D[] = [];
  #leftCount = 0;
  readonly #around = new Sphere();
  #fromM = 0;
  #eye!: Vector3;

  constructor(private readonly root: Object3D) {
    root.traverse((object) => {
      const { mirrored, withinM } = object.userData as MirrorData;
      if (object instanceof Mesh && (mirrored || withinM !== undefined)) this.#meshes.push(object);
    });
  }

  /** Prepares the meshes for a mirror that begins `fromM` metres away from the eye. */
  show(fromM: number, eye: Vector3): void {
    for (let i = 0; i < this.#meshes.length; i++) {
      const mesh = this.#meshes[i];
      const { mirrored, withinM = Infinity } = mesh.userData as MirrorData;
      this.#own[i] = mesh.geometry;
      this.#shown[i] = mesh.visible;
      if (mirrored) mesh.geometry = mirrored;
      mesh.visible &&= withinM > fromM;
    }
    this.#fromM = fromM;
    this.#eye = eye;
    this.#leftCount = 0;
    if (fromM > 0) this.root.traverseVisible(this.#leaveOut);
  }

  /** Undoes `show`: each mesh gets its own shape back, and what was left out is visible again. */
  hide(): void {
    for (let i = 0; i < this.#leftCount; i++) this.#left[i].visible = true;
    for (let i = 0; i < this.#meshes.length; i++) {
      this.#meshes[i].geometry = this.#own[i];
      this.#meshes[i].visible = this.#shown[i];
    }
  }

  /** Leaves out an object that is nearer than all of the water: it would cover what the water mirrors. */
  readonly #leaveOut = (object: Object3D): void => {
    if (!(object instanceof Mesh) || !object.frustumCulled || object.children.length > 0) return;
    const bounds = object instanceof InstancedMesh ? object.boundingSphere : (object as Mesh).geometry.boundingSphere;
    if (!bounds) return;
    const { center, radius } = this.#around.copy(bounds).applyMatrix4(object.matrixWorld);
    if (center.distanceTo(this.#eye) + radius >= this.#fromM) return;
    object.visible = false;
    this.#left[this.#leftCount++] = object;
  };
}

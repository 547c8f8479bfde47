import { type BufferGeometry, type InstancedMesh, Mesh, type Object3D } from "three";

/** What lies on this layer alone is left out of mirrors: the rider's camera sees it, a mirror's doesn't. */
export const unmirroredLayer = 1;

/** In a mesh's `userData`: the plainer shape that mirrors show in its place. */
export interface MirrorData { mirrored?: BufferGeometry }

/** Meshes that look plainer in mirrors. */
export class MirroredForms {
  readonly #meshes: (Mesh | InstancedMesh)[] = [];
  readonly #own: BufferGeometry[] = [];

  constructor(root: Object3D) {
    root.traverse((object) => { if (object instanceof Mesh && (object.userData as MirrorData).mirrored) this.#meshes.push(object); });
  }

  show(): void {
    for (let i = 0; i < this.#meshes.length; i++) {
      const mesh = this.#meshes[i];
      this.#own[i] = mesh.geometry;
      mesh.geometry = (mesh.userData as MirrorData).mirrored!;
    }
  }

  /** Gives each mesh its own shape back. */
  hide(): void {
    for (let i = 0; i < this.#meshes.length; i++) this.#meshes[i].geometry = this.#own[i];
  }
}

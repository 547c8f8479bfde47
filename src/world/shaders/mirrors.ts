import { type BufferGeometry, type InstancedMesh, Mesh, type Object3D } from "three";

/** What lies on this layer alone is left out of mirrors: the rider's camera sees it, a mirror's doesn't. */
export const unmirroredLayer = 1;

/** In a mesh's `userData`. */
export interface MirrorData {
  /** The plainer shape that mirrors show in its place. */
  mirrored?: BufferGeometry;
  /** All that it draws is as near to the camera, in metres. Water further away doesn't mirror it. */
  withinM?: number;
}

/** Meshes that look plainer in mirrors, and are left out where they can't be seen. */
export class MirroredForms {
  readonly #meshes: (Mesh | InstancedMesh)[] = [];
  readonly #own: BufferGeometry[] = [];
  readonly #shown: boolean[] = [];

  constructor(root: Object3D) {
    root.traverse((object) => {
      const { mirrored, withinM } = object.userData as MirrorData;
      if (object instanceof Mesh && (mirrored || withinM !== undefined)) this.#meshes.push(object);
    });
  }

  /** For a mirror that begins so many metres away. */
  show(fromM: number): void {
    for (let i = 0; i < this.#meshes.length; i++) {
      const mesh = this.#meshes[i];
      const { mirrored, withinM = Infinity } = mesh.userData as MirrorData;
      this.#own[i] = mesh.geometry;
      this.#shown[i] = mesh.visible;
      if (mirrored) mesh.geometry = mirrored;
      mesh.visible &&= withinM > fromM;
    }
  }

  /** Gives each mesh its own shape back. */
  hide(): void {
    for (let i = 0; i < this.#meshes.length; i++) {
      this.#meshes[i].geometry = this.#own[i];
      this.#meshes[i].visible = this.#shown[i];
    }
  }
}

import { InstancedMesh, Mesh, type Object3D } from "three";

/** Frees the geometry of every mesh below an object, and the places of its instances. Materials stay. */
export function disposeGeometries(object: Object3D): void {
  object.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    part.geometry.dispose();
    if (part instanceof InstancedMesh) part.dispose();
  });
}

import type { Object3D } from "three";

/**
 * Fixes the matrices of an object that stands for good, with all below it: no frame has to look whether it has moved.
 */
export function standStill(object: Object3D): void {
  object.traverse((part) => {
    // Parts without automatic updates were placed by their matrix alone.
    if (part.matrixAutoUpdate) part.updateMatrix();
    part.matrixAutoUpdate = false;
  });
}

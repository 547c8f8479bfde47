import type { Object3D } from "three";

/** For what stands for good, with all that hangs on it: no frame has to look whether it has moved. */
export function standStill(object: Object3D): void {
  object.traverse((part) => {
    // Others were placed by their matrix alone.
    if (part.matrixAutoUpdate) part.updateMatrix();
    part.matrixAutoUpdate = false;
  });
}

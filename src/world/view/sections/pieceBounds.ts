import { Box3, type BufferGeometry, type Object3D } from "three";
import type { Steps } from "../../../core/steps";

/** A mesh, a line or a cloud of points. Those of many parts have a box of their own. */
type Shape = Object3D & { geometry: BufferGeometry; boundingBox?: Box3 | null; computeBoundingBox?: () => void };

/** Metres around a piece that are left for what moves in it: boats, walkers and the sails of a mill. */
const roomM = 20;
const part = new Box3();

/** The box around all that is drawn below an object, in the world, with room to move. Empty when that is nothing. */
export function* pieceBounds(root: Object3D): Steps<Box3> {
  const bounds = new Box3();
  const shapes: Shape[] = [];
  root.updateWorldMatrix(true, true);
  root.traverse((object) => {
    if ("geometry" in object) shapes.push(object as Shape);
  });
  for (const shape of shapes) {
    const { geometry, matrixWorld } = shape;
    if (shape.boundingBox === null) shape.computeBoundingBox!();
    else if (!geometry.boundingBox) geometry.computeBoundingBox();
    const own = shape.boundingBox ?? geometry.boundingBox;
    if (own && !own.isEmpty()) bounds.union(part.copy(own).applyMatrix4(matrixWorld));
    yield;
  }
  return bounds.expandByScalar(roomM);
}

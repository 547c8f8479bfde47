import { InstancedMesh, Mesh, type Object3D, SkinnedMesh } from "three";
import { disposeGeometries } from "../../mesh/disposeGeometries";
import type { BikeParts } from "./bikeRecords";

/** All angles are in radians. */
export interface BikePose {
  crank: number;
  pedalTilt?: number;
  wheel: number;
  wheelF?: number;
  steer?: number;
}

/** The pedals stay level unless they are tilted. */
export function applyBikePose({ crank, pedalL, pedalR, wheelR, wheelF, steer }: BikeParts, pose: BikePose): void {
  crank.rotation.x = pose.crank;
  pedalL.rotation.x = pedalR.rotation.x = (pose.pedalTilt ?? 0) - pose.crank;
  wheelR.rotation.x = pose.wheel;
  wheelF.rotation.x = pose.wheelF ?? pose.wheel;
  steer.rotation.y = pose.steer ?? 0;
}

export function countTriangles(root: Object3D): number {
  let triangles = 0;
  root.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    const {
      index,
      attributes: { position },
    } = part.geometry;
    triangles += ((index ?? position).count / 3) * (part instanceof InstancedMesh ? part.count : 1);
  });
  return triangles;
}

/** Frees a bike that belongs to one rider alone. Its materials belong to all bikes. */
export function disposeBikeInstance({ root }: Pick<BikeParts, "root">): void {
  disposeGeometries(root);
  root.traverse((part) => {
    if (part instanceof SkinnedMesh) part.skeleton.dispose();
  });
}

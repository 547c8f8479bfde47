import { InstancedMesh, Vector3 } from "three";
import type { EggSink } from "./eggSink";

/** Metres from the camera at which things lower than `lowM` are only a few pixels high. */
const farM = 300;
const lowM = 2;
/** Radius below which things, such as chickens, are hidden even nearer by, as they are smaller. */
const smallM = 0.8;
const everyS = 0.5;

/**
 * Draws low things, such as fences, herds and benches, only as long as they can be made out. Those that are added to
 * the section's group later aren't touched.
 */
export function endLowThings({ group, animators }: Pick<EggSink, "group" | "animators">, eye: Readonly<Vector3>): void {
  const low = group.children.filter((child): child is InstancedMesh => {
    if (!(child instanceof InstancedMesh)) return false;
    child.geometry.computeBoundingBox();
    child.geometry.computeBoundingSphere();
    return child.geometry.boundingBox!.max.y < lowM && child.boundingSphere !== null;
  });
  if (low.length === 0) return;
  const from = new Vector3();
  let nextS = -Infinity;
  animators.push((timeS) => {
    if (timeS < nextS && timeS > nextS - 2 * everyS) return;
    // After time 0, the next frame looks again: while a world loads, the camera isn't where the ride begins.
    nextS = timeS === 0 ? 0 : timeS + everyS;
    from.subVectors(eye, group.position);
    for (const mesh of low) {
      const reachM = farM * Math.min(1, mesh.geometry.boundingSphere!.radius / smallM) + mesh.boundingSphere!.radius;
      mesh.visible = mesh.boundingSphere!.center.distanceToSquared(from) < reachM * reachM;
    }
  });
}

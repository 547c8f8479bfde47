import { Vector3 } from "three";
import { clamp } from "../../../core/numbers";

const [way, bend] = [new Vector3(), new Vector3()];

/** Where the knee or elbow of a limb is that reaches from its root towards a target, as far as it can, and bends to the side of the pole. */
export function twoBoneJoint(root: Vector3, target: Vector3, first: number, second: number, pole: Vector3, out: Vector3): Vector3 {
  way.subVectors(target, root);
  const distance = clamp(way.length(), Math.abs(first - second) + 0.001, first + second - 0.001);
  way.normalize();
  const along = (first * first - second * second + distance * distance) / (2 * distance);
  bend.copy(pole).addScaledVector(way, -pole.dot(way)).normalize();
  return out.copy(root).addScaledVector(way, along).addScaledVector(bend, Math.sqrt(Math.max(0, first * first - along * along)));
}

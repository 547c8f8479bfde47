import { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { unit } from "./unit";

const [way, bend] = [new Vector3(), new Vector3()];

/**
 * Finds the knee or elbow of a limb that reaches from its root towards a target, as far as it can, and bends to the
 * side of the pole.
 */
export function twoBoneJoint(
  root: Vector3,
  target: Vector3,
  { len: first }: { len: number },
  { len: second }: { len: number },
  pole: Vector3,
  out: Vector3,
): Vector3 {
  way.subVectors(target, root);
  const distance = clamp(
    Math.sqrt(way.x * way.x + way.y * way.y + way.z * way.z),
    Math.abs(first - second) + 0.001,
    first + second - 0.001,
  );
  unit(way);
  const along = (first * first - second * second + distance * distance) / (2 * distance);
  const aside = Math.sqrt(Math.max(0, first * first - along * along));
  const towards = pole.x * way.x + pole.y * way.y + pole.z * way.z;
  bend.x = pole.x - towards * way.x;
  bend.y = pole.y - towards * way.y;
  bend.z = pole.z - towards * way.z;
  unit(bend);
  out.x = root.x + along * way.x + aside * bend.x;
  out.y = root.y + along * way.y + aside * bend.y;
  out.z = root.z + along * way.z + aside * bend.z;
  return out;
}

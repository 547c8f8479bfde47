import { Vector3, type PerspectiveCamera } from "three";
import type { RiderSnapshot, RoutePath, RoutePoint } from "../../world/records";

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const projected = new Vector3();
const aboveHeadM = 1.8;
const edge = 1.1;

/** Where a rider is. Fills and returns the same record each time. */
export function placeOf({ path, distM, lateralM }: RiderSnapshot, main: RoutePath): RoutePoint {
  (path ?? main).pointAt(distM, point);
  point.x -= point.dirZ * lateralM;
  point.z += point.dirX * lateralM;
  return point;
}

/** Place above a rider's head, in shares of the picture from its upper left corner; null for somebody out of it. */
export function screenPlace(
  rider: RiderSnapshot | undefined,
  main: RoutePath,
  camera: PerspectiveCamera | null,
): { x: number; y: number } | null {
  if (!rider?.visible || !camera) return null;
  const { x, z, alt } = placeOf(rider, main);
  const at = projected.set(x, alt + aboveHeadM, z).project(camera);
  return Math.abs(at.z) > 1 || Math.abs(at.x) > edge || Math.abs(at.y) > edge
    ? null
    : { x: (at.x + 1) / 2, y: (1 - at.y) / 2 };
}

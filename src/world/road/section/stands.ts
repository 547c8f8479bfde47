import { Matrix4, Quaternion, Vector3 } from "three";
import type { RoutePath, RoutePoint } from "../../records";
import type { SectionStart } from "./extrude";

/** Something that stands beside the road. */
export interface Stand {
  /** Route distance. */
  d: number;
  lat: number;
  /** Height of its foot above the road's altitude. */
  h: number;
  /** Angle from the direction of travel; half a turn looks back at the riders. */
  turnRad: number;
}

const up = new Vector3(0, 1, 0);
const size = new Vector3(1, 1, 1);
const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

export function standMatrix(route: RoutePath, start: SectionStart, { d, lat, h, turnRad }: Stand): Matrix4 {
  const { x, z, dirX, dirZ, alt } = route.pointAt(d, point);
  const place = new Vector3(x - dirZ * lat - start.x, alt + h, z + dirX * lat - start.z);
  return new Matrix4().compose(place, new Quaternion().setFromAxisAngle(up, Math.atan2(dirX, dirZ) + turnRad), size);
}

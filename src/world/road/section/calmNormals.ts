import { type BufferGeometry, Vector3 } from "three";
import type { RoutePath, RoutePoint } from "../../records";
import type { Profile } from "./profiles";

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const [calm, turned] = [new Vector3(), new Vector3()];

/**
 * Turns the normals of a strip beside the road towards those of the land beyond it, which goes on as the road does. The
 * strip itself falls away and ends below the ground: with its own normals, a low sun would draw a straight line along
 * its end. `shareAt` tells how much of a vertex's normal is the land's.
 */
export function calmNormals(
  { attributes: { normal } }: BufferGeometry,
  route: RoutePath,
  stations: readonly number[],
  shape: Profile,
  shareAt: (besideM: number) => number,
): void {
  const shares = shape.map(([lat]) => shareAt(Math.abs(lat)));
  for (const [station, distanceM] of stations.entries()) {
    const { dirX, dirZ, grade } = route.pointAt(distanceM, point);
    calm.set((-dirX * grade) / 100, 1, (-dirZ * grade) / 100).normalize();
    for (const [j, share] of shares.entries()) {
      if (share === 0) continue;
      const vertex = station * shares.length + j;
      turned.fromBufferAttribute(normal, vertex).lerp(calm, share).normalize();
      normal.setXYZ(vertex, turned.x, turned.y, turned.z);
    }
  }
}

import type { WorldLayout } from "../../records";
import { routePlace } from "../../routes/routePlace";

const villageWallM = 7.1;

/**
 * Distance from the road's middle for something `depthM` deep: `lateralM`, or less so that it stands in front of a
 * village's walls.
 */
export const beforeWalls = (lateralM: number, depthM: number): number => Math.min(lateralM, villageWallM - depthM / 2);

/** The yaw of what looks at the main road from a place beside it. */
export function faceRoad(world: Pick<WorldLayout, "route" | "field">, x: number, z: number): number {
  const point = world.route.pointAt(routePlace(world, x, z)?.d ?? 0);
  return Math.atan2(point.x - x, point.z - z);
}

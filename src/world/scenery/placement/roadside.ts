import type { WorldLayout } from "../../records";

/** The yaw of what looks at the main road from a place beside it. */
export function faceRoad({ route, field }: Pick<WorldLayout, "route" | "field">, x: number, z: number): number {
  const point = route.pointAt(Math.max(0, field.nearestIdx(x, z)) * route.ds);
  return Math.atan2(point.x - x, point.z - z);
}

/** Whether the main road runs over a bridge or through a tunnel there: beside it is nothing to stand on. */
export function hasRoadside({ route, bridges }: Pick<WorldLayout, "route" | "bridges">, distanceM: number): boolean {
  return !route.inTunnel(distanceM) && !bridges.isUnder(Math.round(distanceM / route.ds) % route.count);
}

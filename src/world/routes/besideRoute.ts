import type { RoutePath, RoutePoint } from "../records";

/**
 * The route's point, moved sideways: to the right where `lateralM` is positive. Altitude and direction stay those of
 * the road.
 */
export function besideRoute(route: RoutePath, distanceM: number, lateralM: number): RoutePoint {
  const point = route.pointAt(distanceM);
  point.x -= point.dirZ * lateralM;
  point.z += point.dirX * lateralM;
  return point;
}

import type { WorldLayout } from "../records";

/** Whether there is ground beside the main road to stand on: on bridges and in tunnels, there is none. */
export function hasRoadside({ route, bridges }: Pick<WorldLayout, "route" | "bridges">, distanceM: number): boolean {
  return !route.inTunnel(distanceM) && !bridges.isUnder(Math.round(distanceM / route.ds) % route.count);
}

/**
 * Finds a place's distance along the main road, and how far it lies to the right of the road's middle. Undefined far
 * from it.
 */
export function routePlace(
  { route, field }: Pick<WorldLayout, "route" | "field">,
  x: number,
  z: number,
): { d: number; lat: number } | undefined {
  const nearest = field.nearestIdx(x, z);
  if (nearest < 0) return undefined;
  // `nearestIdx` is only roughly the nearest sample. From there, a few steps along the road find the exact place.
  let d = nearest * route.ds;
  let lat = 0;
  for (let k = 0; k < 5; k++) {
    const point = route.pointAt(d);
    const [awayX, awayZ] = [x - point.x, z - point.z];
    const aheadM = awayX * point.dirX + awayZ * point.dirZ;
    lat = awayZ * point.dirX - awayX * point.dirZ;
    if (Math.abs(aheadM) < 0.05) break;
    d = route.wrap(d + aheadM);
  }
  return { d, lat };
}

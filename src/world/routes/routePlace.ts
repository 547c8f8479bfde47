import type { WorldLayout } from "../records";

/** Whether the main road runs over a bridge or through a tunnel there: beside it is nothing to stand on. */
export function hasRoadside({ route, bridges }: Pick<WorldLayout, "route" | "bridges">, distanceM: number): boolean {
  return !route.inTunnel(distanceM) && !bridges.isUnder(Math.round(distanceM / route.ds) % route.count);
}

/** Along the main road, and across it to the right of its middle. Undefined far from it. */
export function routePlace(
  { route, field }: Pick<WorldLayout, "route" | "field">,
  x: number,
  z: number,
): { d: number; lat: number } | undefined {
  const nearest = field.nearestIdx(x, z);
  if (nearest < 0) return undefined;
  // That is only roughly the nearest: from there, the road itself leads on.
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

import type { RoutePath, RoutePoint } from "../../records";

const aheadM = [700, 1300];
const points: RoutePoint[] = aheadM.map(() => ({ x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 }));
const none: readonly RoutePoint[] = [];
const first = [points[0]];

/** Where the rider will soon be: the ground there is built before they arrive. Written again by each call. */
export function aheadPoints(route: RoutePath, d: number): readonly RoutePoint[] {
  const count = route.loop ? aheadM.length : aheadM.filter((offset) => d + offset <= route.length).length;
  for (let k = 0; k < count; k++) route.pointAt(route.wrap(d + aheadM[k]), points[k]);
  return count === 2 ? points : count === 1 ? first : none;
}

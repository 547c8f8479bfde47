import type { Circle, RoutePath } from "../records";
import { besideRoute } from "./besideRoute";
import { detectCourseMarks } from "./courseMarks";

/** Where each timed stretch begins and ends, riders pass below an arch. From the middle of the road to each of its posts. */
export const archHalfWidthM = 6.1;

/** Of no tree so near to an arch, leaves reach into it. */
const leafless = { lateralM: 10.5, r: 4.3 };
const known = new WeakMap<RoutePath, readonly number[]>();

/** Route distances of the arches. */
export function markArchesAt(route: RoutePath): readonly number[] {
  let arches = known.get(route);
  if (!arches) known.set(route, arches = detectCourseMarks(route).flatMap(({ startM, endM }) => [startM, endM]));
  return arches;
}

/** Where no plant may grow because an arch stands there. */
export function markPostKeepouts(route: RoutePath): Circle[] {
  return markArchesAt(route).flatMap((at) => [-1, 1].map((side) => {
    const { x, z } = besideRoute(route, at, side * leafless.lateralM);
    return { x, z, r: leafless.r };
  }));
}

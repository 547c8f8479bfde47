import type { Circle, RoutePath } from "../records";
import { besideRoute } from "./besideRoute";
import { detectCourseMarks } from "./courseMarks";

/** Where each timed stretch begins and ends, riders pass below an arch. From the middle of the road to each of its posts. */
export const archHalfWidthM = 6.1;

const feet = { lateralM: archHalfWidthM, r: 0.6 };
/** Of no tree so near to an arch, leaves reach into it. */
const leafless = { lateralM: 10.5, r: 4.3 };

/** Route distances of the arches. */
export const markArchesAt = (route: RoutePath): readonly number[] =>
  detectCourseMarks(route).flatMap(({ startM, endM }) => [startM, endM]);

/** Where no plant may grow because an arch stands there. */
export const markPostKeepouts = (route: RoutePath): Circle[] => besideArches(route, leafless);

/** Where nothing may stand at all: there the arches do. */
export const markPostFeet = (route: RoutePath): Circle[] => besideArches(route, feet);

function besideArches(route: RoutePath, { lateralM, r }: typeof feet): Circle[] {
  return markArchesAt(route).flatMap((at) =>
    [-1, 1].map((side) => {
      const { x, z } = besideRoute(route, at, side * lateralM);
      return { x, z, r };
    }),
  );
}

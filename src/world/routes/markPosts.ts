import type { Circle, RoutePath } from "../records";
import { besideRoute } from "./besideRoute";
import { detectCourseMarks } from "./courseMarks";

/** Distance from the middle of the road to each post of the arches under which timed stretches begin and end. */
export const archHalfWidthM = 6.1;

const feet = { lateralM: archHalfWidthM, r: 0.6 };
/** Circles beside an arch in which no plant may grow, or its leaves would reach into the arch. */
const leafless = { lateralM: 10.5, r: 4.3 };

/** Route distances of the arches. */
export const markArchesAt = (route: RoutePath): readonly number[] =>
  detectCourseMarks(route).flatMap(({ startM, endM }) => [startM, endM]);

/** Where no plant may grow because an arch stands there. */
export const markPostKeepouts = (route: RoutePath): Circle[] => besideArches(route, leafless);

/** Ground on which the arches stand, so that nothing else may. */
export const markPostFeet = (route: RoutePath): Circle[] => besideArches(route, feet);

function besideArches(route: RoutePath, { lateralM, r }: typeof feet): Circle[] {
  return markArchesAt(route).flatMap((at) =>
    [-1, 1].map((side) => {
      const { x, z } = besideRoute(route, at, side * lateralM);
      return { x, z, r };
    }),
  );
}

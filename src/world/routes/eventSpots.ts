import { oncePer } from "../../core/oncePer";
import type { RoutePath, Span, WorldLayout } from "../records";
import { detectCourseMarks } from "./courseMarks";
import { apartAlong, forwardDistance } from "./loopDistance";

/** Where riders are cheered on. Only what belongs to a race stands there. */
export interface EventSpot {
  kind: "finish" | "start" | "sprint" | "kom";
  /** Route distance of the line. */
  line: number;
  /** The stretch of road around it; on a loop it may run on beyond the route's end. */
  lo: number;
  hi: number;
}

const afterM = 12;

const spotsOf = oncePer((route: RoutePath): readonly EventSpot[] => {
  const { length, loop } = route;
  return [
    { kind: "finish", line: length, lo: length - 58, hi: length + (loop ? 36 : 0) },
    ...(loop ? [] : [{ kind: "start", line: 0, lo: 0, hi: 36 } as const]),
    ...detectCourseMarks(route).map(({ kind, endM }): EventSpot => ({
      kind,
      line: endM,
      lo: endM - (kind === "sprint" ? 68 : 108),
      hi: endM + afterM,
    })),
  ];
});

export const eventSpots = ({ route }: Pick<WorldLayout, "route">): readonly EventSpot[] => spotsOf(route);

export function routeSpanContains(
  { route }: Pick<WorldLayout, "route">,
  { lo, hi }: Pick<EventSpot, "lo" | "hi">,
  distanceM: number,
): boolean {
  return route.loop ? forwardDistance(lo, distanceM, route.length) <= hi - lo : lo <= distanceM && distanceM <= hi;
}

/** Finds the spots whose surroundings reach to within 150 m of a stretch of road. */
export function eventsNear(world: Pick<WorldLayout, "route">, { a, b }: { a: number; b: number }): EventSpot[] {
  const middle = (a + b) / 2;
  const nearM = (b - a) / 2 + 150;
  const isNear = (distanceM: number) => apartAlong(world.route, middle, distanceM) <= nearM;
  return eventSpots(world).filter(
    (spot) => [spot.lo, spot.hi, spot.line].some(isNear) || routeSpanContains(world, spot, middle),
  );
}

const spansOf = oncePer((route: RoutePath): readonly Span[] =>
  spotsOf(route).flatMap(({ lo, hi }): Span[] =>
    hi > route.length
      ? [
          [lo, route.length],
          [0, hi - route.length],
        ]
      : [[lo, hi]],
  ),
);

/** Surroundings of all spots, as stretches between the route's start and its end. */
export const eventSpans = ({ route }: Pick<WorldLayout, "route">): readonly Span[] => spansOf(route);

/** Whether a place along the road lies within the surroundings of a spot, or at most `marginM` from them. */
export function isAtRace(world: Pick<WorldLayout, "route">, atM: number, marginM = 0): boolean {
  return eventSpans(world).some(([from, to]) => from - marginM <= atM && atM <= to + marginM);
}

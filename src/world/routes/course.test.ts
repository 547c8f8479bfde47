import { expect, it } from "vitest";
import type { RouteGeometry } from "../records";
import { cornerLimit, cornerLimitAhead, cornerLimiter, roadCurvature } from "./corners";
import { detectCourseMarks } from "./courseMarks";
import { MarkTracker, passedPoint, SpotTracker } from "./markTracker";
import { RoutePath } from "./routePath";
import { findNextTurn } from "./turns";

type Step = { len: number; turn?: number };
const road = (steps: Step[], elevation: RouteGeometry["elevation"] = [[0, 0]]) =>
  new RoutePath({ id: "road", loop: false, path: { type: "turtle", start: [0, 0], heading: 0, steps }, elevation });

it("lets riders reach every corner at its own speed", () => {
  const bend = road([{ len: 500 }, { len: 47.1, turn: 90 }, { len: 500 }]);
  expect(roadCurvature(bend, 523)).toBeCloseTo(1 / 30, 2);
  const inside = cornerLimitAhead(bend, 523);
  expect(inside).toBeCloseTo(Math.sqrt(9.81 * 30 * Math.tan((25 * Math.PI) / 180)), 0);
  expect(Math.abs(cornerLimitAhead(bend, 400) - Math.sqrt(inside ** 2 + 2 * 2.5 * 100))).toBeLessThan(1);
  expect(cornerLimitAhead(bend, 650)).toBe(Infinity);
  expect(cornerLimitAhead(bend, 650, true)).toBeLessThan(30);
  expect(cornerLimit(bend, 400, 20)).toBeLessThan(cornerLimitAhead(bend, 400));
  expect(cornerLimiter(bend)(523)).toBeLessThanOrEqual(inside);
});

it("announces real turns and passes over wiggles", () => {
  const way = road([{ len: 100 }, { len: 20, turn: 30 }, { len: 60 }, { len: 30, turn: -90 }, { len: 300 }]);
  expect(findNextTurn(way, 0)).toMatchObject({
    dir: -1,
    sharp: true,
    inM: expect.closeTo(180, -1),
    angleDeg: expect.closeTo(90, -1),
  });
  expect(findNextTurn(way, 230)).toBeNull();
  expect(findNextTurn(way, way.length - 10)).toBeNull();
});

it("finds one climb and one sprint, where the route has room for them", () => {
  const hill: RouteGeometry["elevation"] = [
    [0, 0],
    [0.2, 0],
    [0.5, 90],
    [0.55, 90],
    [1, 85],
  ];
  const [kom, sprint] = detectCourseMarks(road([{ len: 6000 }], hill));
  expect([kom.kind, sprint.kind]).toEqual(["kom", "sprint"]);
  expect(kom.gainM).toBeGreaterThan(80);
  expect(kom.endM).toBeLessThan(3100);
  expect(sprint.endM - sprint.startM).toBe(300);
  expect(Math.abs(sprint.endM / 6000 - 0.66)).toBeLessThan(0.03);
  expect(detectCourseMarks(road([{ len: 390 }], hill))).toEqual([]);
  expect(
    detectCourseMarks(
      road(
        [{ len: 6000 }],
        [
          [0, 0],
          [0.2, 0],
          [0.3, 29],
          [1, 29],
        ],
      ),
    ).map(({ kind }) => kind),
  ).toEqual(["sprint"]);
});

it("times a mark in any lap, and gives up when the rider was put elsewhere", () => {
  expect(passedPoint(4995, 5005, 0, 5000, true)).toBe(true);
  const mark = { kind: "sprint" as const, startM: 0, endM: 300, gainM: 0, gradePct: 0 };
  const tracker = new MarkTracker([mark], 5000, true);
  const ride = (fromM: number, toM: number, startS: number) => {
    const events = [];
    for (let m = fromM; m <= toM; m += 10) events.push(...tracker.update(m, startS + (m - fromM) / 10));
    return events;
  };
  expect(ride(4990, 5310, 100)).toEqual([
    { type: "start", mark },
    { type: "end", mark, timeS: 30 },
  ]);
  expect(ride(9990, 10_100, 200)).toEqual([{ type: "start", mark }]);
  expect(tracker.active()).toBe(mark);
  expect(tracker.update(10_170, 300)).toEqual([]);
  expect(tracker.active()).toBeNull();
});

it("finds a hidden spot once", () => {
  const spots = new SpotTracker([50, 70], 1000, true);
  expect(
    [spots.update(0), spots.update(55), spots.update(null), spots.update(60), spots.update(80), spots.update(1060)].map(
      (found) => [...found],
    ),
  ).toEqual([[], [0], [], [], [1], []]);
  expect(spots.found).toBe(2);
});

import { expect, it } from "vitest";
import { forkedWorld } from "../../../tests/tools/forkedWorld";
import { JunctionGuide } from "../../world/routes/junctionGuide";
import { RideCourse } from "./rideCourse";

it("picks the way on the card that was tapped, from wherever the last press has led", () => {
  const world = forkedWorld([
    { exit: 500, join: 4000, side: -1 },
    { exit: 500, join: 3000, side: 1 },
  ]);
  const guide = new JunctionGuide(world);
  const course = new RideCourse({ route: world.route, laps: 1, guide, onFocus() {}, onGuide() {}, onSideRoad() {} });
  const picked = (dir: -1 | 0 | 1, isCard: boolean) => {
    course.pick(dir, 0, isCard);
    return course.hint(0)?.pick;
  };
  expect([picked(1, false), picked(-1, false), picked(1, true), picked(-1, true), picked(0, true)]).toEqual([
    1, 0, 1, -1, 0,
  ]);
});

it("tells how much of the last step lay beyond the line", () => {
  const { route } = forkedWorld([]);
  const course = new RideCourse({ route, laps: 1, guide: null, onFocus() {}, onGuide() {}, onSideRoad() {} });
  course.distM = course.totalM - 0.25;
  expect(course.advance(10, 0.1)).toBe(true);
  expect(course.beyondS).toBeCloseTo(0.075, 9);
});

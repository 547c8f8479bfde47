import { expect, it } from "vitest";
import { assignCrowdSlots, slotLooks } from "./crowdSlots";
import { CrowdFigure } from "./records";
import { walkerAt } from "./walkerAt";

const walker = { d: 100, lat: 8, range: 10, speed: 1, phase: 0, pause: 1.5, c: 0, coat: false, floors: [0, 0] };
const at = (timeS: number, speed = 1) => {
  const { d, speed: pace, yaw } = walkerAt({ ...walker, speed }, timeS, { d: 0, speed: 0, yaw: 0 });
  return [d, pace, yaw].map((value) => Math.round(1000 * value) / 1000);
};
const half = 3.142;

it.each([
  { when: "setting out", timeS: 0, place: [95, 1, 0] },
  { when: "half way", timeS: 5, place: [100, 1, 0] },
  { when: "standing at the end", timeS: 10.6, place: [105, 0, 0] },
  { when: "turned round", timeS: 11.28, place: [105, 0, half] },
  { when: "on the way back", timeS: 16.5, place: [100, 1, half] },
  { when: "home again", timeS: 22.9, place: [95, 0, 2 * half - 0.001] },
])("a walker is $when after $timeS s", ({ timeS, place }) =>
  expect(at(timeS)).toEqual(place.map((value) => expect.closeTo(value, 2))),
);

it("who sets out against the route goes the other way", () => expect(at(5, -1)).toEqual([100, 1, half]));

it("the nearest people are animated, by who looks alike, and stay so a little further out", () => {
  const shirts = [1, 2, 3];
  const looks = slotLooks(3, shirts);
  const people = [70, 10, 20, 30].map((x, i) => Object.assign(new CrowdFigure(shirts[i % 3], false, false), { x }));
  const owners: (CrowdFigure | undefined)[] = [undefined, undefined, undefined];
  const assign = (x: number) => {
    assignCrowdSlots(people, looks, owners, x, 0, 60);
    return people.map(({ slot }) => slot);
  };
  expect(assign(0)).toEqual([-1, 1, 2, 0]);
  // At 45, the first isn't more than 10 m nearer than anybody else. At 58 it is, and the last, who is dressed alike,
  // gives way.
  expect(assign(45)).toEqual([-1, 1, 2, 0]);
  expect(assign(58)).toEqual([0, 1, 2, -1]);
  expect(assign(81)).toEqual([0, -1, 2, 1]);
});

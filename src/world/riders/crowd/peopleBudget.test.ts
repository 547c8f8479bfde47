import { Object3D, PerspectiveCamera } from "three";
import { expect, it } from "vitest";
import { MovingState } from "./movingState";
import { type Passer, PeopleBudget } from "./peopleBudget";

const standing = (...places: readonly (readonly [x: number, z: number, y?: number])[]) => ({
  object: new Object3D(),
  people: places.map(([x, z, y = 0]): Passer => Object.assign(new MovingState(), { x, y, z, isShown: false })),
});
const shown = ({ people }: { people: readonly Passer[] }) => people.flatMap(({ isShown }, i) => (isShown ? [i] : []));

/** Looks to -z from the origin. */
const camera = new PerspectiveCamera();

it("shows the first ones until somebody looks, and never those who are parked", () => {
  const budget = new PeopleBudget();
  const [first, second] = [standing([900, 0], [0, 0, -500], [5, 5]), standing([1, 1], [2, 2])];
  budget.join(first);
  budget.join(second);
  budget.apply(3);
  expect([shown(first), shown(second)]).toEqual([[0, 2], [0]]);
});

it("shows those nearest the camera across all crowds, whoever is behind it last", () => {
  const budget = new PeopleBudget();
  const [ahead, around] = [standing([0, -60], [0, -20], [3, -400]), standing([0, 9], [0, 7], [0, -21])];
  const leave = budget.join(ahead);
  budget.join(around);
  budget.see(camera);
  budget.apply(3);
  expect([shown(ahead), shown(around)]).toEqual([[1], [1, 2]]);
  // Within a frame nothing changes any more.
  budget.apply(6);
  expect(shown(around)).toEqual([1, 2]);
  budget.see(camera);
  budget.apply(5);
  expect([shown(ahead), shown(around)]).toEqual([
    [0, 1, 2],
    [1, 2],
  ]);
  leave();
  budget.apply(0);
  expect(shown(around)).toEqual([]);
});

it("lets whoever is shown keep their place against somebody a little nearer", () => {
  const budget = new PeopleBudget();
  const two = standing([0, -20], [0, -21]);
  budget.join(two);
  budget.see(camera);
  budget.apply(1);
  [two.people[0].z, two.people[1].z] = [-21, -20];
  budget.see(camera);
  budget.apply(1);
  expect(shown(two)).toEqual([0]);
  two.people[1].z = -15;
  budget.see(camera);
  budget.apply(1);
  expect(shown(two)).toEqual([1]);
});

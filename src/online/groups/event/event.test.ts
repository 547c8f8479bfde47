import { expect, it } from "vitest";
import type { GroupResultRow } from "../../../core/groupResults";
import { eventResultLines } from "./eventResults";
import { isSameFriend, withoutResult } from "./fellows";
import { nearbyRiders } from "./nearbyRiders";

const self = { name: "Ada", powerW: 200, massKg: 50, speedMs: 2 };
const riderAt = (gapM: number) => ({ id: `at${gapM}`, name: `Rider ${gapM}`, gapM, powerW: 240, massKg: 80 });
const gaps = (...gapsM: number[]) => nearbyRiders(self, gapsM.map(riderAt)).map(({ gapS }) => gapS);

it("shows the nearest three ahead and behind, friend or not, or more of one side where the other is empty", () => {
  const friend = { ...riderAt(200), person: true };
  expect(
    nearbyRiders(self, [4, 8, 12, 16, 20, -4, -8, -12, -16].map(riderAt).concat(friend)).map(({ gapS }) => gapS),
  ).toEqual([3, 2, 1, 0, -1, -2, -3]);
  expect(gaps(4, 8, 12, 16, 20)).toEqual([5, 4, 3, 2, 1, 0]);
  expect(gaps(3001, -3000, NaN)).toEqual([0, -750]);
  expect(nearbyRiders(self, [riderAt(4)]).map(({ wkg }) => wkg)).toEqual([3, 4]);
});

const ada: GroupResultRow = ["a1", "Ada", 600, 0];
const ben: GroupResultRow = ["b1", "Ben", 610, 0];
const late: GroupResultRow = ["c1", "Cora", 300, 1];
const bot = { id: "bot0", name: "Kim", timeS: 600, late: false };
const shown = (rows: GroupResultRow[], own: string, most?: number, bots = [bot]) => {
  const { lines, place, total } = eventResultLines(rows, new Set([own]), most, bots);
  return [lines.map(({ name, place: at, gapS }) => [name, at, gapS]), place, total];
};

it("lists people by the service's places, and computer riders in between without one", () => {
  expect(shown([ada, ben, late], "b1")).toEqual([
    [
      ["Ada", 1, null],
      ["Kim", null, 0],
      ["Ben", 2, 10],
      ["Cora", 3, null],
    ],
    2,
    3,
  ]);
  expect(shown([ada, ben, late], "c1", 1)).toEqual([
    [
      ["Ada", 1, null],
      ["Cora", 3, null],
    ],
    3,
    3,
  ]);
  expect(shown([late], "x", 10, [])).toEqual([[["Cora", 1, null]], null, 1]);
});

it("knows who has no result yet, by name where somebody came back after the line", () => {
  const [cora, ben2, dan, ada2] = [
    ["c1", "Cora"],
    ["b2", "Ben"],
    ["d1", "Dan"],
    ["a2", "Ada"],
  ].map(([id, name]) => ({ id, name, isHere: true }));
  // The rider on this device, "a1", is called Ada as well.
  expect(withoutResult([cora, ben2, dan, ada2], [ada, ben, late], new Set(["a1"]))).toEqual([dan, ada2]);
});

it.each([
  { id: "b1", name: "Ben", who: "came back before the line", isHolder: true },
  { id: "b3", name: "Ben", who: "rides beside the holder and has the same name", isHolder: false },
  { id: "d1", name: "Dan", who: "has another name", isHolder: false },
])("gives a friend's jersey in the results to nobody else; $id $who", ({ id, name, isHolder }) => {
  const fellows = ["b2", "b3"].map((each) => ({ id: each, name: "Ben", isHere: true }));
  expect(isSameFriend(fellows, { id, name }, { id: "b2", name: "Ben" })).toBe(isHolder);
});

import { expect, it } from "vitest";
import { levelInfo } from "./points";
import { summaryBar } from "./summaryStages";

const bars = (before: number, after: number) =>
  [0, 1, 2, 3, 4].map((stage) => {
    const { base, gain } = summaryBar({ before: levelInfo(before), after: levelInfo(after) }, stage);
    return `${base} ${gain}`;
  });

it("fills the bar by what the ride added, and over the edge into a new level", () => {
  // Level 2 lasts from 150 to 500 points, level 3 to 1030.
  expect(bars(290, 342)).toEqual(["40 40", "40 55", "40 55", "40 55", "40 55"]);
  expect(bars(290, 765)).toEqual(["40 40", "40 100", "40 100", "0 0", "50 50"]);
  expect(bars(200_000, 200_300)[4]).toBe("100 100");
});

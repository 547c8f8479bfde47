import { expect, it } from "vitest";
import type { RideMeta } from "../../records";
import { monthGroups } from "./monthGroups";

it("counts all rides of a month, listed or not", () => {
  const ride = (month: number, day: number) =>
    ({ startedAt: new Date(2024, month, day, 18).getTime(), durationS: 600 }) as RideMeta;
  const rides = [ride(5, 30), ride(5, 1), ride(4, 20), ride(4, 9), ride(4, 2), ride(2, 1)];
  const seen = monthGroups(rides, 4).map(({ start, count, durationS, listed }) => [
    new Date(start).getMonth(),
    count,
    durationS,
    listed.length,
  ]);
  expect(seen).toEqual([
    [5, 2, 1200, 2],
    [4, 3, 1800, 2],
  ]);
});

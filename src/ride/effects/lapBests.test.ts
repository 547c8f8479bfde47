import { expect, it } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { TextStore } from "../../core/storage";
import { countsForLapBest, storedLapBest, storeLapBest } from "./lapBests";

const storeWith = (text: string) => {
  const storage = new FakeStorage({ "tarnwell.fx.laps.v1": text });
  return new TextStore(() => storage);
};

it("keeps the best lap of each course, to the tenth", () => {
  const store = storeWith('{"dom": 90, "bad": -1, "worse": "80"}');
  for (const seconds of [95, 88.26, 89, NaN, 0]) storeLapBest("dom", seconds, store);
  storeLapBest("lake", 100, store);
  expect(["dom", "lake", "bad", "worse", "constructor"].map((course) => storedLapBest(course, store))).toEqual([
    88.3,
    100,
    null,
    null,
    null,
  ]);
});

it.each(["", "[1]", "null", "{broken"])("starts anew after reading %j", (text) => {
  const store = storeWith(text);
  storeLapBest("dom", 90, store);
  expect(storedLapBest("dom", store)).toBe(90);
});

it("lets no short cut and no slower lap be the best", () => {
  const lap = { n: 2, timeS: 80, record: null, prevBestS: null, short: false };
  expect(
    [lap, { ...lap, prevBestS: 70 }, { ...lap, prevBestS: 90, record: "all" as const }, { ...lap, short: true }].map(
      countsForLapBest,
    ),
  ).toEqual([true, false, true, false]);
});

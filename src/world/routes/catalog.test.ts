import { expect, it } from "vitest";
import { courseKey, lapCourseKey, routeCatalog, routeEntryById, routePathFor } from "./catalog";
import { isCuriosity } from "./landmarks";

it("offers nine routes in their order, each with one path for all", () => {
  expect(routeCatalog.map(({ id }) => id)).toEqual([
    "spiegelsee", "raureif", "rebenhang", "buchenhoehen", "falkenjoch-runde", "klippenkueste", "rotfels", "weitblick", "domrunde",
  ]);
  expect(routeEntryById("nowhere")).toBeUndefined();
  expect(routePathFor(routeCatalog[0])).toBe(routePathFor(routeEntryById("spiegelsee")!));
});

it.each([
  { id: "spiegelsee", course: 2, loop: true, laps: 2, key: "spiegelsee-s2-x2" },
  { id: "spiegelsee", course: 2, loop: true, laps: 1, key: "spiegelsee-s2" },
  { id: "old", course: 1, loop: true, laps: 3, key: "old-x3" },
  { id: "open", course: undefined, loop: false, laps: 3, key: "open" },
])("stores results of $laps laps under $key", ({ key, laps, ...entry }) => {
  expect(lapCourseKey(entry, laps)).toBe(key);
  expect(key.startsWith(courseKey(entry))).toBe(true);
});

it("tells surprises from landmarks", () => {
  expect((["pier", "lighthouse", "pylons", "duck", "ufo"] as const).map(isCuriosity)).toEqual([false, false, false, true, true]);
});

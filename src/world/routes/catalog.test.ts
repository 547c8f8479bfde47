import { readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { courseKey, lapCourseKey, routeCatalog, routeEntryById, routePathFor } from "./catalog";
import { isCuriosity } from "./landmarks";
import { routeImagePosition } from "./routeList";

const whenItDiffers =
  "Best times are stored under these names: none may change or go. A new route is added here, " +
  "and as a card with its picture to both pages of the site, web/index.html and web/en/index.html";

it("offers nine routes in their order, each with one path for all", () => {
  expect(
    routeCatalog.map(({ id }) => id),
    whenItDiffers,
  ).toEqual([
    "spiegelsee",
    "raureif",
    "rebenhang",
    "buchenhoehen",
    "falkenjoch-runde",
    "klippenkueste",
    "rotfels",
    "weitblick",
    "domrunde",
  ]);
  expect(routeEntryById("nowhere")).toBeUndefined();
  expect(routePathFor(routeCatalog[0])).toBe(routePathFor(routeEntryById("spiegelsee")!));
});

it.each([
  ["de", "index.html"],
  ["en", "en/index.html"],
] as const)("calls each route as the site does (%s)", (language, file) => {
  const cards = readFileSync(join(import.meta.dirname, "../../../web", file), "utf8").matchAll(
    /strecken\/([\w-]+)\.\w+".*?<h3>(.*?)<\/h3>/g,
  );
  setLanguage(language);
  expect(Object.fromEntries(Array.from(cards, ([, id, name]) => [id, name]))).toEqual(
    Object.fromEntries(routeCatalog.map(({ id, name }) => [id, name()])),
  );
  setLanguage("system");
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

it("knows which part of a route's picture stays in sight", () => {
  expect(["rotfels", "constructor"].map(routeImagePosition)).toEqual(["75% 60%", "50% 60%"]);
});

it("tells surprises from landmarks", () => {
  expect((["pier", "lighthouse", "pylons", "duck", "ufo"] as const).map(isCuriosity)).toEqual([
    false,
    false,
    false,
    true,
    true,
  ]);
});

import { afterEach, expect, it } from "vitest";
import { hillyLoop } from "../../../tests/tools/hillyWorld";
import { setLanguage } from "../../i18n/translate";
import { recordGain } from "../session/finishRecord";
import { keyHints } from "./controls";
import { ghostText } from "./FinishCard";
import { PointerOwners } from "./pointerOwners";
import { mapBox, routeMapPath, routeProfilePath } from "./routeShapes";

afterEach(() => {
  setLanguage("system");
});

it("holds a side until its last finger is up, wherever the fingers slide", () => {
  const owners = new PointerOwners();
  expect(owners.press(1, "L")).toEqual([{ side: "L", down: true }]);
  expect([owners.press(2, "L"), owners.release(1), owners.release(9)]).toEqual([[], [], []]);
  expect(owners.press(3, "R")).toEqual([{ side: "R", down: true }]);
  expect(owners.releaseAll()).toEqual([
    { side: "L", down: false },
    { side: "R", down: false },
  ]);
});

it.each([
  [-4.25, "4,250 s schneller als die Bestzeit"],
  [0, "0,000 s schneller als die Bestzeit"],
  [12.3, "12,3 s hinter der Bestzeit"],
])("tells a ghost's %d s", (deltaS, text) => {
  setLanguage("de");
  expect(ghostText(deltaS)).toBe(text);
});

it("gives Y to the rings when there are any", () => {
  const glyphs = (collect: boolean) =>
    keyHints({ collect, erg: false })
      .filter(({ id }) => id === "chart" || id === "boost")
      .map(({ pad }) => pad?.glyph);
  expect([glyphs(false), glyphs(true)]).toEqual([["▲ Y"], ["▲", "Y"]]);
});

it.each([
  { ride: { newBest: true, timeS: 1727, ghostDeltaS: -214, prevBestS: 1900 }, gainS: -214 },
  { ride: { newBest: true, timeS: 1727, ghostDeltaS: null, prevBestS: 1730 }, gainS: -3 },
  { ride: { newBest: true, timeS: 1727, ghostDeltaS: null, prevBestS: null }, gainS: null },
  { ride: { newBest: false, timeS: 1727, ghostDeltaS: -2, prevBestS: 1700 }, gainS: null },
])("shows a gain of $gainS s at the line", ({ ride, gainS }) => {
  expect(recordGain(ride)).toBe(gainS);
});

it("draws a route inside its box, and its summit above all else where riders get there", () => {
  const pointsOf = (path: string) =>
    [...path.matchAll(/([\d.-]+) ([\d.-]+)/g)].map(([, x, y]) => ({ x: Number(x), y: Number(y) }));
  const route = hillyLoop();
  const map = pointsOf(routeMapPath(route).line);
  expect(map.filter(({ x, y }) => x < 0 || x > mapBox.width || y < 0 || y > mapBox.height)).toEqual([]);
  const [summit] = pointsOf(routeProfilePath(route, 1, 400, 100)).toSorted((a, b) => a.y - b.y);
  expect(Math.abs(summit.x - 100)).toBeLessThan(5);
});

import { expect, it } from "vitest";
import { shortened } from "./paintTag";
import { fade, type NameMode, tagOpacity } from "./tagOpacity";
import { type Area, liftAbove, stepAside } from "./tagPlaces";

const box = (x: number, bottom: number, wide = 60): Area => ({
  left: x - wide / 2,
  right: x + wide / 2,
  top: bottom - 18,
  bottom,
});

it.each<[awayM: number, mode: NameMode, opacity: number]>([
  [2.5, "near", 0],
  [3, "near", 0.352],
  [30, "near", 1],
  [52.5, "near", 0.5],
  [60, "near", 0],
  [60, "always", 1],
  [300, "always", 0.5],
  [450, "always", 0],
  [30, "off", 0],
  [Infinity, "always", 0],
])("a name %s m away is seen, with names set to %s, as %s", (awayM, mode, opacity) => {
  expect(tagOpacity(awayM, mode)).toBeCloseTo(opacity, 6);
});

it("comes slower than it goes, and stops where it should", () => {
  expect(
    [fade(0, 1, 0.1), fade(0.9, 1, 1), fade(1, 0, 0.1), fade(0.1, 0, 1)].map((opacity) => opacity.toFixed(2)),
  ).toEqual(["0.30", "1.00", "0.60", "0.00"]);
});

it("stands above the names of those who are nearer, and of all that these are stacked on", () => {
  const boxes = [box(100, 200), box(100, 200), box(130, 190), box(400, 200)];
  boxes.forEach((own, i) => liftAbove(own, boxes, 0, i));
  expect(boxes.map(({ bottom }) => bottom)).toEqual([200, 180, 160, 200]);
});

it.each([
  { where: "where nothing is", at: box(300, 100), taken: [], to: [300, 100] },
  {
    where: "beside a panel that it touches with its end",
    at: box(205, 100),
    taken: [{ left: 100, right: 200, top: 0, bottom: 300 }],
    to: [232.5, 100],
  },
  {
    where: "below a panel, where above it the picture ends",
    at: box(100, 20),
    taken: [box(100, 24, 400)],
    to: [100, 44.5],
  },
  {
    where: "nowhere under a wide panel",
    at: box(300, 300),
    taken: [{ left: 0, right: 600, top: 200, bottom: 400 }],
    to: null,
  },
  {
    where: "nowhere between two panels that leave no room",
    at: box(300, 100),
    taken: [box(300, 100, 200), box(300, 121, 300), box(300, 79, 300)],
    to: null,
  },
])("a name stands $where", ({ at, taken, to }) => {
  const before = { ...at };
  const hasRoom = stepAside(at, taken, taken.length, 600, 600);
  expect(hasRoom ? [(at.left + at.right) / 2, at.bottom] : null).toEqual(to);
  if (!hasRoom) expect(at).toEqual(before);
});

it("cuts a long name between characters, never inside of one", () => {
  const widthOf = (text: string) => 10 * Array.from(text).length;
  expect(["Ada", "Ada Byron", "🚴🚴🚴🚴🚴🚴"].map((name) => shortened(name, 50, widthOf))).toEqual([
    "Ada",
    "Ada…",
    "🚴🚴🚴🚴…",
  ]);
});

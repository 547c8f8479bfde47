import { expect, it } from "vitest";
import { illustrationAspect } from "./illustrations";
import { parseClamped, parseInBounds, parseNumberText } from "./numberText";

it.each([
  ["1,5", 1.5],
  [" 72 ", 72],
  ["-0.5", -0.5],
  ["-", undefined],
  [".", undefined],
  ["", undefined],
  [" ", undefined],
  ["1,5,0", undefined],
])("reads %j as %s", (text, value) => {
  expect(parseNumberText(text)).toBe(value);
});

it("either pulls a number into its bounds or refuses it", () => {
  const bounds = { min: 40, max: 200 };
  expect(["250", "39,9", "x"].map((text) => parseClamped(text, bounds))).toEqual([200, 40, undefined]);
  expect(["250", "40", "200", "x"].map((text) => parseInBounds(text, bounds))).toEqual([undefined, 40, 200, undefined]);
});

it("knows how each picture is framed", () => {
  expect(
    ["einstellungen/grafik", "hinweise/offline", "gruppen/ziel", "gruppen/leer", "strecken/rotfels"].map(
      illustrationAspect,
    ),
  ).toEqual(["1200 / 525", "1 / 1", "16 / 9", "1 / 1", "1200 / 525"]);
});

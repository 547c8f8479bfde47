import { expect, it } from "vitest";
import { clamp, fract, roundTo } from "./numbers";

it.each([
  [5, 0, 3, 3],
  [-5, 0, 3, 0],
  [2, 4, 1, 1],
  [NaN, 0, 3, NaN],
])("clamps %d to %d…%d: %d", (value, min, max, clamped) => {
  expect(clamp(value, min, max)).toBe(clamped);
});

it.each([
  { value: -2.5, step: 1, rounded: -2 },
  { value: 2.5, step: 1, rounded: 3 },
  { value: -0.4, step: 1, rounded: 0 },
  { value: 0.25, step: 0.1, rounded: 0.3 },
  { value: 12.5, step: 5, rounded: 15 },
  { value: -7.5, step: 5, rounded: -5 },
])("$value to steps of $step is $rounded", ({ value, step, rounded }) => {
  expect(roundTo(value, step)).toBe(rounded);
});

it("measures the fraction from the whole number below", () => {
  expect(fract(-0.25)).toBe(0.75);
});

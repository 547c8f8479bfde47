import { expect, it } from "vitest";
import { smoothStep } from "./easing";

it.each([
  { edges: [60, 700], at: [0, 60, 380, 700, 900], is: [0, 0, 0.5, 1, 1] },
  { edges: [700, 60], at: [0, 60, 380, 700, 900], is: [1, 1, 0.5, 0, 0] },
  { edges: [5, 5], at: [4, 5], is: [0, 1] },
])("passes smoothly from edge to edge: $edges", ({ edges: [from, to], at, is }) => {
  expect(at.map((x) => smoothStep(from, to, x))).toEqual(is);
});

import { expect, it } from "vitest";
import { addFeet } from "./plantFeet";

it.each([
  { name: "what stands on the ground", sunkM: 0.3, roadM: 10, isDark: true },
  { name: "no rock that a slope has swallowed", sunkM: 2.5, roadM: 10, isDark: false },
  { name: "nothing far from any road", sunkM: 0.3, roadM: 60, isDark: false },
])("darkens the ground below $name", ({ sunkM, roadM, isDark }) => {
  const feet: number[] = [];
  addFeet(
    feet,
    Float32Array.of(5, 40 - sunkM, 7, 0, 2, 0),
    0.8,
    () => 40,
    () => roadM,
  );
  expect(feet.map((value) => Number(value.toFixed(2)))).toEqual(isDark ? [5, 40.05, 7, 0, 1.6, 0] : []);
});

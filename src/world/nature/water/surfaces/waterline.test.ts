import { expect, it } from "vitest";
import { Waterline } from "./waterline";

const straight = (): Waterline => {
  const line = new Waterline();
  for (let k = 0; k <= 60; k++) line.add(12 * k, 16 * k);
  return line;
};

it.each([0, 3, 15, 40, 80])(
  "measures %i m straight from a shore, not along the road that it runs away from",
  (awayM) => {
    expect(straight().distance(360 + 0.8 * awayM, 480 - 0.6 * awayM, 33)).toBeCloseTo(awayM, awayM < 6 ? 3 : 0);
  },
);

it("turns evenly where a shore has a corner", () => {
  const bay = new Waterline();
  for (let k = -20; k <= 20; k++) bay.add(20 * k, 20 * Math.abs(k));
  const [left, middle, right] = [-2, 0, 2].map((x) => bay.distance(x, 85, 20));
  expect(Math.abs(left - 2 * middle + right)).toBeLessThan(0.3);
});

import { expect, it } from "vitest";
import { bytesPerCall } from "./bytesPerCall";

const many = Array.from({ length: 5000 }, () => 0);
const place = { distanceM: 0.5 };
let kept: unknown;

// Every object starts with 24 bytes, every value takes 8; an array adds its length and a header of 16 for its elements.
it.each([
  {
    step: "only changes numbers",
    run: () => {
      place.distanceM += 0.1;
    },
    bytes: 0,
  },
  {
    step: "makes a small object",
    run: () => {
      kept = { place, many };
    },
    bytes: 40,
  },
  {
    step: "fills the young generation several times",
    run: () => {
      kept = many.slice();
    },
    bytes: 40_048,
  },
])("a step that $step", ({ run, bytes }) => {
  const read = bytesPerCall(run);
  expect(Math.abs(read - bytes), `${read} bytes instead of ${bytes}`).toBeLessThanOrEqual(bytes * 0.1);
  expect(kept).not.toBe(many);
});

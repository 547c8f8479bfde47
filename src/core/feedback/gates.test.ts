import { expect, it } from "vitest";
import { FeedbackCooldown } from "./feedbackCooldown";
import { VibrationThrottle } from "./vibrationThrottle";

it("holds back a kind that came a moment ago, and none that may come at any time", () => {
  const gate = new FeedbackCooldown();
  expect([
    gate.ready("overtake", 0),
    gate.allow("overtake", 0),
    gate.allow("overtake", 3.9),
    gate.ready("overtake", 4),
    gate.allow("overtake", 4),
    gate.ready("overtake", 7),
  ]).toEqual([true, true, false, true, true, false]);
  expect([gate.allow("fork", 4), gate.allow("egg", 4), gate.allow("egg", 4)]).toEqual([true, true, true]);
});

it.each([
  { firstMs: 500, nextAtMs: 650, granted: 0 },
  { firstMs: 500, nextAtMs: 700, granted: 300 },
  { firstMs: 90, nextAtMs: 599, granted: 0 },
  { firstMs: 90, nextAtMs: 600, granted: 300 },
  { firstMs: 0, nextAtMs: 1, granted: 300 },
])("after $firstMs ms, a vibration at $nextAtMs ms lasts $granted ms", ({ firstMs, nextAtMs, granted }) => {
  const throttle = new VibrationThrottle();
  throttle.take(firstMs, 0);
  expect(throttle.take(300, nextAtMs)).toBe(granted);
});

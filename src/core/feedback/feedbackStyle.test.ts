import { expect, test } from "vitest";
import { feedbackStyle } from "./feedbackStyle";

test.each([
  [
    "a big moment lights up everything",
    feedbackStyle({ kind: "sprint" }, "full", 2),
    { tier: 2, world: 1, vibMs: 500, flash: true, kick: 1 },
  ],
  [
    "less motion: no flash, no kick",
    feedbackStyle({ kind: "segBest" }, "full", 1, true),
    { tier: 2, world: 0.8, vibMs: 750, flash: false, kick: 0 },
  ],
  [
    "a moment may be smaller than its kind",
    feedbackStyle({ kind: "lapRecord", tier: 1 }, "full", 0),
    { tier: 1, world: 0.55, vibMs: 500, flash: false, kick: 0 },
  ],
  [
    "one that is only a hint this time doesn't buzz",
    feedbackStyle({ kind: "egg", tier: 0 }, "full", 2),
    { tier: 0, world: 1, vibMs: 0, flash: false, kick: 0 },
  ],
  [
    "calm: a band and a short buzz",
    feedbackStyle({ kind: "kom" }, "calm", 2),
    { tier: 1, world: 0.45, vibMs: 250, flash: false, kick: 0 },
  ],
  [
    "calm: small ones don't buzz",
    feedbackStyle({ kind: "egg" }, "calm", 2),
    { tier: 1, world: 0.45, vibMs: 0, flash: false, kick: 0 },
  ],
  ["off", feedbackStyle({ kind: "best" }, "off", 2), { tier: null, world: 0, vibMs: 0, flash: false, kick: 0 }],
])("%s", (_, style, expected) => {
  expect(style).toEqual(expected);
});

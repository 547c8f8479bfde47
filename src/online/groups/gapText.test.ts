import { afterEach, beforeEach, expect, it } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { formatGap } from "./gapText";

beforeEach(() => setLanguage("de"));
afterEach(() => setLanguage("system"));

it.each([
  [-0.25, "-0,250 s"],
  [0, "+0,000 s"],
  [12.34, "+12,3 s"],
  [-59.96, "-1:00 min"],
  [75, "+1:15 min"],
])("says %d s as %s", (seconds, text) => {
  expect(formatGap(seconds)).toBe(text);
});

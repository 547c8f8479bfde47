import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { dayLabel } from "./rideTexts";

beforeEach(() => {
  vi.stubEnv("TZ", "Europe/Berlin");
  setLanguage("de");
});
afterEach(() => {
  vi.unstubAllEnvs();
  setLanguage("system");
});

it.each([
  { now: "2026-03-28T23:30", start: "2026-03-29T10:00", label: "Morgen", why: "the next day has 23 hours" },
  { now: "2026-03-28T23:30", start: "2026-03-30T10:00", label: "Mo., 30.3.", why: "the next day has 23 hours" },
  { now: "2026-10-25T00:30", start: "2026-10-26T10:00", label: "Morgen", why: "today has 25 hours" },
])("calls the day of $start $label at $now, when $why", ({ now, start, label }) => {
  expect(dayLabel(new Date(start).getTime(), new Date(now).getTime())).toBe(label);
});

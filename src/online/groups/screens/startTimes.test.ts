import { afterEach, expect, test, vi } from "vitest";
import { localDateTimeText, nextHalfHourStart, parseLocalDateTime } from "./startTimes";

afterEach(() => {
  vi.unstubAllEnvs();
});

test.each([
  ["Europe/Berlin", "2026-07-01T10:00:00", "2026-07-01T10:30"],
  ["Europe/Berlin", "2026-07-01T10:00:01", "2026-07-01T11:00"],
  ["Europe/Berlin", "2026-07-01T17:31:00", "2026-07-01T18:30"],
  ["Asia/Kathmandu", "2026-07-01T23:10:00", "2026-07-02T00:00"],
])("in %s, proposes at %s to start at %s", (zone, now, start) => {
  vi.stubEnv("TZ", zone);
  expect(localDateTimeText(nextHalfHourStart(new Date(now).getTime()))).toBe(start);
});

test.each([
  ["2026-07-01T18:30", "2026-07-01T16:30Z"],
  ["2026-07-01T18:30:45", "2026-07-01T16:30Z"],
  // An hour that is skipped when clocks change, a date on no calendar, and a half-typed text.
  ["2026-03-29T02:30", undefined],
  ["2026-02-30T10:00", undefined],
  ["2026-07-01", undefined],
])("reads %s as %s", (text, utc) => {
  vi.stubEnv("TZ", "Europe/Berlin");
  expect(parseLocalDateTime(text)).toBe(utc && Date.parse(utc));
});

import { expect, it, test } from "vitest";
import { eventOccurrences, germanToUtc, parseEventId, upcomingEvents } from "./events";

const dayMs = 24 * 3_600_000;
const idsOn = (day: string, testRides = false) =>
  eventOccurrences(Date.parse(`${day}T00:00Z`), Date.parse(`${day}T00:00Z`) + dayMs - 1, testRides).map(
    ({ id, routeId }) => [id, routeId],
  );

it("starts by German clocks, wherever the rider is", () => {
  expect(idsOn("2026-07-01")).toEqual([
    ["ev-feierabend-202607011600", "rebenhang"],
    ["ev-abendrennen-202607011730", "raureif"],
  ]);
  expect(idsOn("2026-07-02").map(([, route]) => route)).toEqual(["raureif", "spiegelsee"]);
  // German clocks go forward in the night to 29 March.
  expect(idsOn("2026-03-28").map(([id]) => id)).toEqual([
    "ev-wochenende-202603280900",
    "ev-feierabend-202603281700",
    "ev-abendrennen-202603281830",
  ]);
  expect(idsOn("2026-03-29").map(([id]) => id)).toEqual([
    "ev-wochenende-202603290800",
    "ev-feierabend-202603291600",
    "ev-abendrennen-202603291730",
  ]);
});

test.each([
  ["skipped in spring", "2026-03-29T02:30", "2026-03-29T01:30"],
  ["there twice in autumn", "2026-10-25T02:30", "2026-10-25T01:30"],
  ["at New Year", "2027-01-01T00:00", "2026-12-31T23:00"],
])("finds a time that is %s", (_, wall, utc) => {
  expect(germanToUtc(Date.parse(`${wall}Z`))).toBe(Date.parse(`${utc}Z`));
});

test.each([
  ["ev-wochenende-202607040800", "falkenjoch-runde"],
  ["ev-wochenende-202607030800", undefined],
  ["ev-feierabend-202607011601", undefined],
  ["ev-feierabend-202613011600", undefined],
  ["ev-feierabend-202602301700", undefined],
  ["ev-probe-202607011610", undefined],
  ["gr-abcdef", undefined],
])("reads the id %s as %s", (id, route) => {
  expect(parseEventId(id)?.routeId).toBe(route);
});

it("lists a week of events, first those that one can still join", () => {
  const now = Date.parse("2026-07-01T16:09Z");
  const upcoming = upcomingEvents(now, 8, (route) => route !== "raureif");
  expect(upcoming.map(({ tplId, routeId }) => `${tplId} ${routeId}`).slice(0, 3)).toEqual([
    "feierabend rebenhang",
    "abendrennen spiegelsee",
    "feierabend spiegelsee",
  ]);
  expect(upcoming).toHaveLength(8);
  expect(
    upcomingEvents(now, 8, () => true, true)
      .slice(0, 3)
      .map(({ id }) => id),
  ).toEqual(["ev-probe-202607011600", "ev-feierabend-202607011600", "ev-probe-202607011610"]);
  expect(parseEventId("ev-probe-202607011610", true)?.routeId).toBe("spiegelsee");
});

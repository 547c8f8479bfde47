import { expect, it, test } from "vitest";
import { normaliseInviteCode, parseGroupRide, parsePace, ridePhase, titleCount } from "./rides";

test.each([
  [" abc-d ef ", "ABCDEF"],
  ["ABCDO2", undefined],
  ["ABC123", undefined],
  ["ABCDEFG", undefined],
  [`ABCDEF${" ".repeat(40)}`, undefined],
  [123456, undefined],
])("reads the code %o as %s", (typed, read) => {
  expect(normaliseInviteCode(typed)).toBe(read);
});

test.each([
  [{ m: "t", lo: "x" }, { m: "t" }],
  [
    { m: "w", lo: 2.04, hi: 2.11 },
    { m: "w", lo: 2, hi: 2.1 },
  ],
  [{ m: "w", lo: 2.06, hi: 2.14 }, undefined],
  [{ m: "w", lo: 0.4, hi: 3 }, undefined],
])("reads the pace %o", (given, read) => {
  expect(parsePace(given)).toEqual(read);
});

it("opens a quarter of an hour early, and lets others in for ten minutes", () => {
  const start = 1e12;
  expect([-900_001, -900_000, 0, 600_000, 600_001].map((ms) => ridePhase(start, start + ms))).toEqual([
    "soon",
    "open",
    "running",
    "running",
    "over",
  ]);
});

it("takes a ride with too many riders and lines, and none with a broken plan", () => {
  const ride = {
    code: "abcdef",
    title: 1,
    route: "rebenhang",
    start: 1e12,
    laps: 2,
    pace: { m: "t" },
    org: "Ada",
    mine: 1,
    joined: true,
    bots: 9,
    riders: Array.from({ length: 70 }, (_, i) => ({ n: `Rider ${i}` })),
    chat: Array.from({ length: 70 }, (_, i) => ({ n: "Ada", m: i % 12, at: i })),
  };
  const read = parseGroupRide(ride)!;
  expect([read.riders.length, read.riders.at(-1)?.n, read.chat.length, read.chat[0].at, read.mine, read.bots]).toEqual([
    50,
    "Rider 49",
    50,
    20,
    false,
    undefined,
  ]);
  for (const broken of [
    { laps: 0 },
    { title: titleCount },
    { route: "Reben hang" },
    { riders: null },
    { code: "O00000" },
  ])
    expect(parseGroupRide({ ...ride, ...broken })).toBeUndefined();
});

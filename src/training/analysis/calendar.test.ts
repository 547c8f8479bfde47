import { afterAll, beforeAll, expect, it } from "vitest";
import { exportStamp, timeOfDayTitle } from "./exportTexts";
import { monthlyTotals, trainingLoad, weeklyTotals } from "./trainingLoad";

// The tests run in a time zone that has days of 23 and 25 hours.
const zone = process.env.TZ;
beforeAll(() => {
  process.env.TZ = "Europe/Berlin";
});
afterAll(() => {
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
});

const at = (text: string) => new Date(text).getTime();
const ride = (text: string, durationS = 3600) => ({
  startedAt: at(text),
  durationS,
  distanceM: 30_000,
  avgPowerW: 200,
});

it("counts days across both changes of the clock", () => {
  const days = trainingLoad([{ startedAt: at("2024-03-31T23:30"), tss: 70 }], at("2024-11-02T12:00"), 250);
  expect(days).toHaveLength(250);
  expect(days.every(({ day }) => new Date(day).getHours() === 0)).toBe(true);
  const i = days.findIndex(({ tss }) => tss > 0);
  expect(days[i]).toEqual({ day: at("2024-03-31T00:00"), tss: 70, ctl: 70 / 42, atl: 10, tsb: 0 });
  expect(days[i + 1].tsb).toBeCloseTo(70 / 42 - 10, 9);
});

it("remembers what was ridden long before the first day shown", () => {
  const [first, ...rest] = trainingLoad([{ startedAt: at("2023-06-01T10:00"), tss: 100 }], at("2024-06-01T10:00"), 90);
  expect(first.ctl).toBeGreaterThan(0);
  expect(first.ctl).toBeLessThan(0.01);
  expect(rest).toHaveLength(89);
  expect(trainingLoad([], at("2024-06-01T10:00"), 0)).toEqual([]);
});

it("lets weeks begin on Monday and months on their first", () => {
  const rides = [
    ride("2024-03-31T23:30"),
    ride("2024-04-01T00:10"),
    ride("2024-01-31T12:00"),
    ride("2020-01-01T12:00"),
  ];
  expect(weeklyTotals(rides, 2, at("2024-04-03T12:00"))).toEqual([
    { start: at("2024-03-25T00:00"), rides: 1, durationS: 3600, distanceM: 30_000, workKj: 720 },
    { start: at("2024-04-01T00:00"), rides: 1, durationS: 3600, distanceM: 30_000, workKj: 720 },
  ]);
  expect(monthlyTotals(rides, 4, at("2024-04-30T12:00")).map(({ rides: count }) => count)).toEqual([1, 0, 1, 1]);
});

it("names rides by the rider's own clock", () => {
  expect(exportStamp(at("2024-06-01T18:30"))).toBe("2024-06-01_1830");
  expect(["04:59", "05:00", "11:00", "14:00", "18:00"].map((time) => timeOfDayTitle(at(`2024-06-01T${time}`)))).toEqual(
    ["Nachtfahrt", "Morgenrunde", "Mittagsrunde", "Nachmittagsrunde", "Abendrunde"],
  );
});

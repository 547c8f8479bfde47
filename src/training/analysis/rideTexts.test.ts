import { expect, it } from "vitest";
import { summarizeRide } from "../record/samples";
import { describeRide, exportTitle, topZones } from "./exportTexts";
import { analyzeRide } from "./rideAnalysis";
import { durationLabel, formatDuration, formatHourMinute, formatHoursMinutes, formatKm, formatKmh } from "./rideTexts";

it.each([
  [formatDuration, 59.6, "1:00"],
  [formatDuration, 3725, "1:02:05"],
  [formatDuration, -3, "0:00"],
  [formatHourMinute, 3570, "1:00"],
  [formatHoursMinutes, 3900, "1 h 05 min"],
  [formatHoursMinutes, 290, "5 min"],
  [formatKm, 99_950, "100,0"],
  [formatKm, 100_000, "100"],
  [formatKmh, 10, "36,0"],
  [durationLabel, 45, "45 s"],
  [durationLabel, 1200, "20 min"],
] as const)("%o of %d is %s", (format, value, text) => {
  expect(format(value)).toBe(text);
});

const samples = (seconds: number, more = {}) =>
  Array.from({ length: seconds }, (_, s) => ({
    s,
    powerW: 200,
    cadenceRpm: 0,
    heartRateBpm: null,
    speedMs: 8,
    distanceM: (s + 1) * 8,
    gradePct: 0,
    altM: 0,
    gear: 1,
    ...more,
  }));
const ride = { id: "1", kind: "free", title: "", startedAt: new Date(2024, 5, 1, 10).getTime(), ftpW: 200 } as const;

it.each([
  ["  ", "Morgenrunde"],
  ["Freie Fahrt", "Morgenrunde"],
  [" Rebenhang ", "Morgenrunde: Rebenhang"],
])("titles a ride called '%s' %s", (title, text) => {
  expect(exportTitle({ ...ride, title })).toBe(text);
});

it("tells of a ride only what was measured", () => {
  expect(describeRide(analyzeRide(summarizeRide(ride, samples(2700)), 0), [])).toBe(
    "21,6 km in 45:00\nØ Leistung 200 W · NP 200 W · 540 kJ\nBeste Werte: 5 min 200 W, 20 min 200 W\n\nGefahren mit Tarnwell",
  );
  const whole = summarizeRide({ ...ride, ftpW: 200 }, samples(900, { cadenceRpm: 88, heartRateBpm: 140 }));
  expect(
    describeRide({ ...analyzeRide(whole, 200), ascentM: 1250 }, [5, 1200])
      .split("\n")
      .slice(2, -2),
  ).toEqual([
    "IF 1,00 · TSS 25 · VI 1,00",
    "1.250 Höhenmeter",
    "Ø Puls 140 · Effizienz 1,43 · Entkopplung 0,0 %",
    "Ø Trittfrequenz 88",
    "Meiste Zeit: Z4 Schwelle 15 min",
    "Neue Bestwerte: 5 s 200 W",
  ]);
});

it("names the zones that took longest, the easier first when equal", () => {
  expect(topZones([59, 60, 0, 60, 90, 0, 0])).toEqual(["Z5 VO2max 2 min", "Z2 Grundlage 1 min"]);
});

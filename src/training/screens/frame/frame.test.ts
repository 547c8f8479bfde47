import { expect, it } from "vitest";
import { setLanguage } from "../../../i18n/translate";
import type { RideSample } from "../../records";
import { warmStep, workStep } from "../../workouts/makeSteps";
import { hrZoneRanges, powerZoneRanges } from "../menu/zoneRanges";
import { recentSeries, recentTargets } from "./rideSeries";
import { stepSummary } from "./stepSummary";
import { needleAt, targetTone } from "./tones";
import { unbroken } from "./unbroken";

const samples = (seconds: number) =>
  Array.from({ length: seconds }, (_, s) => ({ s, powerW: s, heartRateBpm: null }) as RideSample);

it("shows at least five minutes and at most the last ten", () => {
  const short = recentSeries(samples(90)).powerW;
  expect([short.length, short[89], short[90]]).toEqual([300, 89, null]);
  const long = recentSeries(samples(900)).powerW;
  expect([long.length, long[0], long[599]]).toEqual([600, 300, 899]);
  expect(recentTargets(samples(900).map(({ s }) => s))).toEqual(long);
});

it.each([
  { powerW: 95, tone: "ok", needle: 0.45 },
  { powerW: 94, tone: "low", needle: 0.44 },
  { powerW: 105, tone: "ok", needle: 0.55 },
  { powerW: 106, tone: "high", needle: 0.56 },
  { powerW: 300, tone: "high", needle: 1 },
])("$powerW W of 100 are $tone", ({ powerW, tone, needle }) => {
  expect([targetTone(powerW, 100), needleAt(powerW, 100)]).toEqual([tone, expect.closeTo(needle)]);
});

it.each([
  { text: "Belastung · 1:00 · 250 W", lines: ["Belastung ·", "1:00 ·", "250 W"] },
  { text: "Danach 260 W. Fahre, bis", lines: ["Danach", "260 W.", "Fahre,", "bis"] },
  { text: "Unter 60: Ende in 3 s", lines: ["Unter", "60:", "Ende", "in", "3 s"] },
])('breaks no value of "$text"', ({ text, lines }) => {
  expect(
    unbroken(text)
      .split(" ")
      .map((line) => line.replaceAll("\u00a0", " ")),
  ).toEqual(lines);
});

it("counts the zones so that every value belongs to one", () => {
  setLanguage("de");
  expect(powerZoneRanges(250)).toEqual([
    "0 bis 138 W",
    "139 bis 188 W",
    "189 bis 225 W",
    "226 bis 263 W",
    "264 bis 300 W",
    "301 bis 375 W",
    "> 375 W",
  ]);
  expect(hrZoneRanges(185)).toEqual(["93 bis 110", "111 bis 129", "130 bis 147", "148 bis 166", "167 bis 185"]);
  expect(stepSummary(warmStep(), 250, { scale: 1.1 })).toBe("Einfahren · 10:00 · 124 > 193 W");
  expect(stepSummary(workStep(15, 2), 250, { maxWatt: 400 })).toBe("Belastung · 0:15 · 400 W");
  setLanguage("system");
});

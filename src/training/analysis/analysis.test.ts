import { expect, it } from "vitest";
import type { RideRecord, RideSample } from "../records";
import { hrDecoupling, analyzeRide } from "./rideAnalysis";
import { bestMean, movingMean, normalizedPower } from "./power";
import { SlidingMean } from "./slidingMean";
import { cadenceBins, hrZoneTimes, powerZoneTimes, shownPowerZone } from "./zones";
import { summarizeRide } from "../record/samples";

const steady = (seconds: number, value: number) => Array.from({ length: seconds }, () => value);

function rideOf(watts: readonly number[], more: Partial<RideSample> = {}): RideRecord {
  return summarizeRide(
    { id: "1", kind: "free", title: "", startedAt: 1, ftpW: 250 },
    watts.map((powerW, s) => ({
      s,
      powerW,
      cadenceRpm: 90,
      heartRateBpm: null,
      speedMs: 8,
      distanceM: s * 8,
      gradePct: 0,
      altM: 0,
      gear: 1,
      ...more,
    })),
  );
}

it("measures a hard ride with a long roll home", () => {
  const ride = analyzeRide(rideOf([...steady(600, 150), ...steady(300, 320), ...steady(900, 0)]), 250);
  expect(ride).toMatchObject({ np: 208, avgPowerW: 103, workKj: 186, avgHr: null, ef: null, decouplingPct: null });
  expect([ride.intensity.toFixed(2), ride.tss.toFixed(1), ride.vi.toFixed(2)]).toEqual(["0.83", "34.5", "2.01"]);
  expect(ride.zones).toEqual([900, 600, 0, 0, 0, 300, 0]);
  expect([ride.bests[300], ride.bests[600], ride.bests[1800], ride.bests[2400]]).toEqual([320, 235, 103, null]);
});

it("has an analysis of a ride without pulse, FTP or any second", () => {
  expect(analyzeRide(rideOf([]), 0)).toMatchObject({
    np: 0,
    intensity: 0,
    tss: 0,
    vi: 0,
    avgCadence: null,
    maxHr: null,
    avgSpeedMs: 0,
    zones: steady(7, 0),
  });
});

it.each([
  { seconds: 29, np: 193 },
  { seconds: 30, np: 200 },
])("takes the mean below half a minute: $seconds s", ({ seconds, np }) => {
  expect(Math.round(normalizedPower([...steady(1, seconds === 29 ? 0 : 200), ...steady(seconds - 1, 200)]))).toBe(np);
});

it("puts what stands on a bound where riders expect it", () => {
  expect(powerZoneTimes([110, 111, 400], 200)).toEqual([1, 1, 0, 0, 0, 0, 1]);
  expect(hrZoneTimes([110, 111, null, 0, 185], 185)).toEqual([1, 1, 0, 0, 1]);
  expect(cadenceBins([0, 59, 60, 69, 70, 110])).toEqual([1, 2, 1, 0, 0, 0, 1]);
});

it("shows a steady zone beside a bound, and another one once the rider means it", () => {
  // Z2 ends at 150 W.
  const shown: number[] = [];
  for (const powerW of [149, 151, 150, 152, 153, 151, 149, 147, 260])
    shown.push(shownPowerZone(powerW, 200, shown.at(-1)));
  expect(shown).toEqual([1, 1, 1, 1, 2, 2, 2, 1, 5]);
  expect([shownPowerZone(200, 0, 3), shownPowerZone(NaN, 200, 3)]).toEqual([0, 0]);
});

it.each([
  { seconds: 599, pct: null },
  { seconds: 600, pct: 20 },
])("sees the heart drift from ten minutes on: $seconds s", ({ seconds, pct }) => {
  const pulses = Array.from({ length: seconds }, (_, s) => (s < 300 ? 120 : 150));
  expect(hrDecoupling(steady(seconds, 200), pulses)).toEqual(pct === null ? null : expect.closeTo(pct, 6));
});

it("finds the best stretch and smooths from the first value on", () => {
  expect([bestMean([1, 5, 6, 1], 2), bestMean([1], 2), bestMean([1], 0)]).toEqual([5.5, null, null]);
  expect(movingMean([3, 6, 9, 0], 3)).toEqual([3, 4.5, 6, 5]);
});

it("forgets live values only once they are older than the window", () => {
  const mean = new SlidingMean(3000);
  mean.push(0, 100);
  mean.push(1000, 200);
  expect([mean.mean(3000), mean.mean(3001), mean.mean(9000)]).toEqual([150, 200, null]);
});

import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { TrainerHub } from "../../core/trainerHub";
import type { RideRecord } from "../records";
import { RideRecorder } from "./rideRecorder";
import { roundSample, summarizeRide } from "./samples";

let hub: TrainerHub;
let trainer: FakeTrainer;
let saved: RideRecord[];
let recorder: RideRecorder;

beforeEach(() => {
  vi.useFakeTimers();
  hub = new TrainerHub({ saveSettings: () => {} });
  trainer = new FakeTrainer();
  hub.setTrainer(trainer);
  hub.start();
  saved = [];
  recorder = new RideRecorder({
    hub,
    save: async (ride) => saved.push(ride) > 0,
    steadyMs: () => performance.now(),
    wallMs: () => Date.now(),
  });
});
afterEach(() => {
  recorder.stop(false);
  hub.stop();
  vi.useRealTimers();
});

/** The trainer reports twice a second, as real ones do. */
function ride(seconds: number, powerW = 200): void {
  for (let i = 0; i < seconds * 2; i++) {
    trainer.report({ powerW, cadenceRpm: 90, speedKmh: 30 });
    vi.advanceTimersByTime(500);
  }
}

it.each([
  { seconds: 59, stored: 0 },
  { seconds: 60, stored: 1 },
])("keeps $seconds s, stored: $stored", async ({ seconds, stored }) => {
  recorder.start("world", "Runde", "spiegelsee");
  ride(seconds);
  expect(recorder.stop()).toMatchObject({
    durationS: seconds,
    routeId: "spiegelsee",
    title: "Runde",
    avgPowerW: 200,
    kcal: 12,
  });
  expect([saved.length, await recorder.lastSave]).toEqual([stored, stored > 0]);
});

it("has nothing to say about a ride that never began", () => {
  recorder.start("free", "");
  expect(recorder.stop()).toBeNull();
});

it("leaves pauses out, and the metres rolled in them", () => {
  hub.setTarget({ kind: "grade", pct: 5 });
  recorder.start("free", "");
  ride(30);
  const before = recorder.current.at(-1)!;
  recorder.setPaused(true);
  ride(20);
  recorder.setPaused(false);
  ride(1);
  const [, after] = recorder.current.slice(-2);
  expect(recorder.elapsedS).toBe(31);
  expect(after.distanceM - before.distanceM).toBeLessThan(8);
  expect(after.altM / after.distanceM).toBeCloseTo(0.05, 2);
});

it("fills five minutes at most after the timer was dead for ten", () => {
  recorder.start("free", "");
  ride(10);
  const steady = performance.now();
  const clock = vi.spyOn(performance, "now").mockReturnValue(steady + 600_000);
  recorder.tick();
  clock.mockRestore();
  expect(recorder.elapsedS).toBe(310);
  expect(recorder.current.map(({ s }) => s)).toEqual(Array.from({ length: 310 }, (_, i) => i));
});

it.each([
  { world: true, seconds: 61 },
  { world: false, seconds: 62 },
])("counts $seconds s of 61.95 s, where a world shows its own clock: $world", ({ world, seconds }) => {
  recorder.start("free", "");
  const startMs = performance.now();
  if (world) recorder.riddenSource = () => ({ timeS: (performance.now() - startMs) / 1000, distanceM: 0, speedMs: 0 });
  ride(61);
  vi.advanceTimersByTime(950);
  recorder.tick();
  expect(recorder.elapsedS).toBe(62);
  expect(recorder.stop()?.durationS).toBe(seconds);
});

it("hands out a list that the next ride leaves alone", () => {
  recorder.start("free", "");
  ride(3);
  const first = recorder.stop(false)!;
  recorder.start("free", "");
  expect(first.samples).toHaveLength(3);
});

it("rounds halves up, counts only a known pulse, and climbs without the descents", () => {
  const reading = {
    powerW: 100.5,
    cadenceRpm: 0,
    heartRateBpm: null,
    speedMs: 1.005,
    distanceM: 0.25,
    gradePct: 0,
    altM: -0.25,
    gear: 9,
  };
  const first = roundSample(reading, 0);
  expect(first).toMatchObject({ s: 0, powerW: 101, altM: -0.2, distanceM: 0.3 });
  expect(Object.keys(roundSample({ ...reading, xM: 1, zM: 2 }, 0)).join()).toBe(
    "xM,zM,s,powerW,cadenceRpm,heartRateBpm,speedMs,distanceM,gradePct,altM,gear",
  );
  const samples = [
    first,
    { ...first, heartRateBpm: 120, altM: 5 },
    { ...first, heartRateBpm: 131, altM: 1 },
    { ...first, heartRateBpm: 0, altM: 2 },
  ];
  expect(summarizeRide({ id: "1", kind: "free", title: "", startedAt: 1, ftpW: 200 }, samples)).toMatchObject({
    avgHr: 126,
    ascentM: 6,
    durationS: 4,
  });
});

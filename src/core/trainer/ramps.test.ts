import { expect, it } from "vitest";
import { LiveTracker } from "./liveTracker";
import { applyLaunchRamp, LaunchRamp, legsAtWatts, RateLimiter } from "./ramps";

it("moves no faster than its rate, and starts at the first target", () => {
  const limiter = new RateLimiter(4);
  expect([limiter.step(10, 0.25), limiter.step(20, 0.25), limiter.step(0, 1), limiter.step(7.5, 1)]).toEqual([
    10, 11, 7, 7.5,
  ]);
  limiter.reset();
  expect(limiter.step(20, 0.25)).toBe(20);
});

it("makes the first ten seconds after a standstill gentle", () => {
  const ramp = new LaunchRamp();
  const sim = { kind: "sim", gradePct: 9, cwKgM: 0, crr: 0.004 } as const;
  ramp.update(1.9, 0, 0);
  expect(ramp.factor).toBe(1);
  ramp.update(0.1, 0, 0);
  expect(applyLaunchRamp(sim, ramp.factor, 40)).toMatchObject({ gradePct: 1 });
  for (let i = 0; i < 20; i++) ramp.update(0.25, 60, 10);
  expect(applyLaunchRamp(sim, ramp.factor, 40)).toMatchObject({ gradePct: expect.closeTo(5, 9) });
  expect(applyLaunchRamp({ ...sim, gradePct: -4 }, ramp.factor, 40)).toMatchObject({ gradePct: -4 });
  expect(applyLaunchRamp({ kind: "erg", watts: 240 }, ramp.factor, 40)).toMatchObject({ watts: 140 });
  for (let i = 0; i < 21; i++) ramp.update(0.25, 60, 10);
  expect(applyLaunchRamp(sim, ramp.factor, 40)).toBe(sim);
});

it("takes a short pause or a rolling wheel for no standstill", () => {
  const ramp = new LaunchRamp();
  for (let i = 0; i < 5; i++) {
    ramp.update(1.5, 0, 0);
    ramp.update(0.5, 0, 20);
  }
  expect(ramp.factor).toBe(1);
});

it.each([
  { legs: "crawl against held watts", cadenceRpm: 20, speedKmh: 6, holdsWatts: true, factor: 0 },
  { legs: "get going again within 3 s", forS: 2.5, cadenceRpm: 20, speedKmh: 6, holdsWatts: true, factor: 1 },
  {
    legs: "rest, and the trainer lets their cadence fade",
    forS: 5,
    cadenceRpm: 20,
    speedKmh: 18,
    holdsWatts: true,
    factor: 1,
  },
  {
    legs: "crawl on a bike whose speed comes from the watts",
    forS: 6,
    cadenceRpm: 20,
    speedKmh: 28,
    holdsWatts: true,
    factor: 0,
  },
  {
    legs: "crawl on a trainer that reports no cadence",
    cadenceSource: "estimate" as const,
    powerW: 200,
    cadenceRpm: 20,
    speedKmh: 6,
    holdsWatts: true,
    factor: 0,
  },
  {
    legs: "turn lightly there, in an easy gear",
    cadenceSource: "estimate" as const,
    powerW: 100,
    cadenceRpm: 20,
    speedKmh: 6,
    holdsWatts: true,
    factor: 1,
  },
  { legs: "crawl up a road", cadenceRpm: 20, speedKmh: 6, holdsWatts: false, factor: 1 },
  { legs: "turn slowly for their strength", cadenceRpm: 40, speedKmh: 12, holdsWatts: true, factor: 1 },
  { legs: "rest for a moment in held watts", cadenceRpm: 0, speedKmh: 12, holdsWatts: true, factor: 1 },
])(
  "launches anew only where legs would be stuck: they $legs",
  ({ forS = 3, cadenceSource = null, powerW = 0, cadenceRpm, speedKmh, holdsWatts, factor }) => {
    const ramp = new LaunchRamp();
    const live = { ...new LiveTracker().values, cadenceSource, powerW, cadenceRpm, trainerSpeedKmh: speedKmh };
    for (let s = 0; s < forS; s += 0.25) {
      if (holdsWatts) ramp.follow(0.25, legsAtWatts(live));
      else ramp.update(0.25, cadenceRpm, speedKmh);
    }
    expect(ramp.factor).toBe(factor);
  },
);

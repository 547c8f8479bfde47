import { expect, it } from "vitest";
import { cornerBrakeTarget, nextStanding, RiderMotion, type MotionInput } from "./riderMotion";

const rolling: MotionInput = {
  speedMs: 10,
  cadenceRpm: 90,
  powerW: 200,
  gradePct: 0,
  curvature: 0,
  cornerLimitMs: Infinity,
  ftpW: 200,
};

it.each([
  [1, 0.41],
  [2, 0.82],
  [25 / 8, 1],
  [-1, 0],
])("brakes %f m/s too fast by %f", (over, wish) => {
  expect(cornerBrakeTarget(10 + over, 10)).toBeCloseTo(wish, 5);
});

it.each([
  { was: false, powerW: 250, cadenceRpm: 90, gradePct: 0, ftpW: 200, stands: false },
  { was: false, powerW: 250, cadenceRpm: 70, gradePct: 6, ftpW: 200, stands: true },
  { was: true, powerW: 200, cadenceRpm: 81, gradePct: 6, ftpW: 200, stands: true },
  { was: true, powerW: 200, cadenceRpm: 82, gradePct: 6, ftpW: 200, stands: false },
  { was: true, powerW: 159, cadenceRpm: 70, gradePct: 6, ftpW: 0, stands: false },
  { was: true, powerW: 900, cadenceRpm: 29, gradePct: 6, ftpW: 200, stands: false },
])(
  "$powerW W at $cadenceRpm rpm on $gradePct %, standing before: $was, now: $stands",
  ({ was, powerW, cadenceRpm, gradePct, ftpW, stands }) => {
    expect(nextStanding(was, powerW, cadenceRpm, gradePct, ftpW)).toBe(stands);
  },
);

it("moves body and bike with time only, and forgets a pause", () => {
  const rider = new RiderMotion();
  rider.update(0.1, rolling);
  const { crankRad, wheelRad } = { ...rider.update(0, { ...rolling, speedMs: 20 }) };
  expect([rider.motion.crankRad, rider.motion.wheelRad]).toEqual([crankRad, wheelRad]);
  for (let i = 0; i < 20; i++)
    rider.update(0.05, { ...rolling, speedMs: 20 + i * 0.1, curvature: 1 / 50, cornerLimitMs: 12 });
  expect(rider.motion.accelMs2).toBeGreaterThan(1);
  expect(rider.motion.leanRad).toBeLessThan(-0.6);
  expect(rider.motion.cornerBrake).toBeGreaterThan(0.8);
  rider.reset();
  expect(rider.update(0.05, { ...rolling, speedMs: NaN }).accelMs2).toBe(0);
  for (let i = 0; i < 100; i++) rider.update(0.1, rolling);
  expect(rider.motion.cornerBrake).toBe(0);
  expect(rider.update(0.1, { ...rolling, speedMs: 9, gradePct: -3 })).toMatchObject({
    posture: "drops",
    drops: 1,
    tuck: 0,
  });
});

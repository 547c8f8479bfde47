import { expect, it } from "vitest";
import { defaultDrivetrain } from "../gearing";
import type { TrainerSample } from "../records";
import { CadenceArbiter } from "./cadenceArbiter";

const live = { powerW: 200, trainerSpeedKmh: 30 };

function hear(arbiter: CadenceArbiter, sample: Partial<TrainerSample>, now = 0) {
  const rpm = arbiter.fromTrainer({ t: now, ...sample }, live, defaultDrivetrain, now);
  return [rpm, arbiter.source];
}

it("prefers a sensor until it has been silent for 3 s", () => {
  const arbiter = new CadenceArbiter();
  expect(arbiter.fromSensor(70, 0)).toBe(70);
  expect(hear(arbiter, { cadenceRpm: 90 }, 2999)).toEqual([undefined, "sensor"]);
  expect(hear(arbiter, { cadenceRpm: 90 }, 3000)).toEqual([90, "trainer"]);
});

it("estimates only for a trainer that never reported a cadence", () => {
  const arbiter = new CadenceArbiter();
  expect(hear(arbiter, { powerW: 200, cadenceRpm: 0 })).toEqual([98, "estimate"]);
  expect(hear(arbiter, { heartRateBpm: 120 })).toEqual([undefined, "estimate"]);
  expect(hear(arbiter, { cadenceRpm: 85 })).toEqual([85, "trainer"]);
  expect(hear(arbiter, { powerW: 0, cadenceRpm: 0 })).toEqual([0, "trainer"]);
  arbiter.resetTrainer();
  expect(arbiter.source).toBeNull();
  expect(hear(arbiter, { speedKmh: 30 })).toEqual([98, "estimate"]);
});

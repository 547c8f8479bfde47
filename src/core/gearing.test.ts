import { expect, it } from "vitest";
import {
  defaultDrivetrain,
  defaultTrainerModel,
  estimateCadence,
  gearRatios,
  powerAtCadence,
  virtualGrade,
} from "./gearing";
import { defaultRiderModel } from "./riderModel";

const gradeInGear = (gear: number, kmh: number, gradePct: number) =>
  virtualGrade(defaultRiderModel, defaultDrivetrain, defaultTrainerModel, gear, kmh / 3.6, gradePct);

it("has 24 gears, each longer by the same factor", () => {
  const gears = gearRatios();
  expect([gears.length, gears[0], gears[9], gears[15], gears[23]]).toEqual([24, 0.75, 1.636, 2.75, 5.5]);
});

it("makes the trainer feel like the virtual gear", () => {
  expect(gradeInGear(9, 30, 3)).toBeCloseTo(2.84, 2);
  expect(gradeInGear(15, 30, 3)).toBeGreaterThan(gradeInGear(9, 30, 3) + 1);
  // A standstill must feel like rolling slowly, without a step when the wheel starts.
  expect(gradeInGear(9, 0, 3)).toBeCloseTo(gradeInGear(9, 1, 3), 2);
});

it("asks for the watts that gear and cadence need", () => {
  const watts = (cadenceRpm: number, gear = 15) =>
    powerAtCadence(defaultRiderModel, defaultDrivetrain, gear, cadenceRpm, 0);
  expect(watts(0)).toBe(0);
  expect(watts(90)).toBeCloseTo(164, 0);
  expect(watts(90, 20)).toBeGreaterThan(2 * watts(90));
});

it.each([
  { kmh: 30, powerW: 200, rpm: 98 },
  { kmh: 30, powerW: 4.9, rpm: 0 },
  { kmh: 1, powerW: 200, rpm: 0 },
  { kmh: 90, powerW: 200, rpm: 200 },
])("takes $kmh km/h at $powerW W for $rpm rpm", ({ kmh, powerW, rpm }) => {
  expect(estimateCadence(defaultDrivetrain, kmh, powerW)).toBe(rpm);
});

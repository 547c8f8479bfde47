import { expect, it } from "vitest";
import { defaultDrivetrain } from "../gearing";
import type { RideTarget, TrainerCommand } from "../records";
import { defaultSettings } from "../settings";
import { commandForTarget, commandLabel, freeRideCommand, sameCommand } from "./commands";

const live = { cadenceRpm: 0, trainerSpeedKmh: 30 };
const sim = (gradePct: number, windMs?: number): TrainerCommand => ({
  kind: "sim",
  gradePct,
  cwKgM: 0,
  crr: 0.004,
  windMs,
});
const erg = (watts: number): TrainerCommand => ({ kind: "erg", watts });

it.each<{ target: RideTarget; command: TrainerCommand }>([
  { target: { kind: "free" }, command: freeRideCommand },
  { target: { kind: "erg", watts: 20 }, command: erg(40) },
  { target: { kind: "erg", watts: 900 }, command: erg(400) },
  { target: { kind: "grade", pct: 15 }, command: { kind: "sim", gradePct: 12, cwKgM: 0.51, crr: 0.004 } },
  { target: { kind: "grade", pct: -12 }, command: { kind: "sim", gradePct: -8, cwKgM: 0.51, crr: 0.004 } },
  { target: { kind: "resistance", level: 150 }, command: { kind: "resistance", level: 100 } },
])("answers $target with $command, and with free ride while nobody is in control", ({ target, command }) => {
  expect(commandForTarget(target, defaultSettings, defaultDrivetrain, 9, live, false)).toEqual(command);
  expect(commandForTarget(target, defaultSettings, defaultDrivetrain, 9, live, true)).toEqual(freeRideCommand);
});

it("rides a road by grade or by watts, against the wind too", () => {
  const road = (shiftMethod: "sim" | "erg", cadenceRpm: number, windMs?: number) =>
    commandForTarget(
      { kind: "ride", gradePct: 3, windMs },
      { ...defaultSettings, shiftMethod },
      defaultDrivetrain,
      9,
      { ...live, cadenceRpm },
      false,
    );
  expect(road("sim", 80)).toMatchObject({ kind: "sim", gradePct: expect.closeTo(2.84, 2), cwKgM: 0 });
  expect(road("sim", 80, 5)).toMatchObject({ gradePct: expect.closeTo(4.66, 2) });
  expect(road("erg", 0)).toEqual(erg(40));
  expect(road("erg", 90)).toEqual(erg(181));
});

it.each([
  { a: erg(200), b: erg(201), same: true },
  { a: erg(200), b: erg(202), same: false },
  { a: sim(2), b: sim(2.04), same: true },
  { a: sim(2), b: sim(2.06), same: false },
  { a: sim(2, 1), b: sim(2), same: false },
  { a: erg(200), b: sim(2), same: false },
])("$a and $b feel the same: $same", ({ a, b, same }) => {
  expect(sameCommand(a, b)).toBe(same);
});

it("names commands for the rider", () => {
  expect([sim(2.456), erg(180), { kind: "resistance" as const, level: 30 }].map(commandLabel)).toEqual([
    "Steigung 2.5 %",
    "ERG 180 W",
    "Stufe 30",
  ]);
});

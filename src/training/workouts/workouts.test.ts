import { expect, it } from "vitest";
import { roundTo } from "../../core/numbers";
import { findWorkout, workoutLibrary } from "./library";
import { restStep, steadyStep, warmStep } from "./makeSteps";
import { cadenceStatus, intervalCount, stepTimeline, targetAt, workoutDurationS, workoutLoad } from "./steps";
import { zoneWorkout } from "./zoneWorkout";

it("plans as long and as hard as riders are told", () => {
  const loads = workoutLibrary.map(({ steps }) => workoutLoad(steps));
  expect(loads.map(({ durationS }) => durationS / 60)).toEqual([
    30, 20, 60, 45, 45, 63, 63, 63, 66, 60, 68, 50, 43, 52, 50,
  ]);
  expect(loads.map(({ tss }) => roundTo(tss))).toEqual([13, 17, 43, 30, 28, 57, 63, 69, 80, 71, 77, 68, 53, 73, 58]);
  expect(workoutLibrary.filter(({ steps }) => steps.some(({ kind }) => kind === "sprint")).map(({ id }) => id)).toEqual(
    ["funkenflug"],
  );
  expect(workoutLoad([])).toEqual({ intensity: 0, tss: 0, durationS: 0 });
});

it("finds workouts of the library only", () => {
  expect(findWorkout("pyramide")?.steps).toHaveLength(16);
  expect(findWorkout(zoneWorkout(1, 45).id)).toBeUndefined();
  expect(["wechselspiel", "funkenflug"].map((id) => intervalCount(findWorkout(id)!.steps))).toEqual([18, 9]);
});

it.each([
  { zone: 7, minutes: 45, id: "zone-5-45", total: 42, steps: 10 },
  { zone: -1, minutes: 20, id: "zone-1-20", total: 20, steps: 3 },
  { zone: 3, minutes: 30, id: "zone-4-30", total: 25, steps: 4 },
  { zone: 3, minutes: 45, id: "zone-4-45", total: 40, steps: 6 },
  { zone: 3, minutes: 20, id: "zone-4-20", total: 21, steps: 4 },
  { zone: 4, minutes: 30, id: "zone-5-30", total: 34, steps: 8 },
  { zone: 4, minutes: 90, id: "zone-5-90", total: 90, steps: 22 },
])("holding zone $zone for $minutes min takes $total min", ({ zone, minutes, id, total, steps }) => {
  const workout = zoneWorkout(zone, minutes);
  expect([workout.id, workoutDurationS(workout.steps) / 60, workout.steps.length]).toEqual([id, total, steps]);
});

it("holds an easy zone in one piece", () => {
  expect(zoneWorkout(-1, 20).steps).toEqual([
    { kind: "warm", durS: 180, from: 0.45, to: 0.5 },
    { kind: "steady", durS: 840, from: 0.5, to: 0.5, cadence: 88 },
    { kind: "cool", durS: 180, from: 0.5, to: 0.4 },
  ]);
});

it("moves the target evenly within its step", () => {
  expect([-5, 300, 700].map((tS) => targetAt(warmStep(), tS))).toEqual([0.45, expect.closeTo(0.575), 0.7]);
  expect(stepTimeline([warmStep(1), restStep(30)]).map(({ index, startS, endS }) => [index, startS, endS])).toEqual([
    [0, 0, 60],
    [1, 60, 90],
  ]);
});

it("judges the cadence where one is asked for", () => {
  expect([84, 85, 95, 96, 0].map((rpm) => cadenceStatus(rpm, steadyStep(60, 0.7, 90)))).toEqual([
    "low",
    "ok",
    "ok",
    "high",
    null,
  ]);
  expect(cadenceStatus(90, restStep(60))).toBeNull();
});

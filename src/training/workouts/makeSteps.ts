import { roundTo } from "../../core/numbers";
import type { StepKind, WorkoutStep } from "../records";

// Functions in which workouts are written down. Those for warming up and cooling down take minutes, all others seconds.

const minutesToS = (minutes: number): number => roundTo(minutes * 60);

export const warmStep = (minutes = 10, from = 0.45, to = 0.7): WorkoutStep => ({
  kind: "warm",
  durS: minutesToS(minutes),
  from,
  to,
});
export const coolStep = (minutes = 8, from = 0.6, to = 0.4): WorkoutStep => ({
  kind: "cool",
  durS: minutesToS(minutes),
  from,
  to,
});

const constantStep = (kind: StepKind, durS: number, fraction: number, cadence?: number): WorkoutStep => ({
  kind,
  durS,
  from: fraction,
  to: fraction,
  ...(cadence !== undefined && { cadence }),
});

export const workStep = (durS: number, fraction: number, cadence?: number): WorkoutStep =>
  constantStep("work", durS, fraction, cadence);
export const restStep = (durS: number, fraction = 0.5, cadence?: number): WorkoutStep =>
  constantStep("rest", durS, fraction, cadence);
export const steadyStep = (durS: number, fraction: number, cadence?: number): WorkoutStep =>
  constantStep("steady", durS, fraction, cadence);
export const sprintStep = (durS: number, fraction = 2, cadence?: number): WorkoutStep =>
  constantStep("sprint", durS, fraction, cadence);

export const repeatSteps = (count: number, ...steps: readonly WorkoutStep[]): WorkoutStep[] =>
  Array.from({ length: count }, () => steps).flat();

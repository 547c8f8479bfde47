import { lerp } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { trainingStress } from "../analysis/power";
import { powerZoneIndex } from "../analysis/zones";
import type { WorkoutStep } from "../records";

/** A step and its place in the plan. */
export interface TimelineStep extends WorkoutStep {
  index: number;
  startS: number;
  endS: number;
}

export function stepTimeline(steps: readonly WorkoutStep[]): TimelineStep[] {
  let endS = 0;
  return steps.map((step, index) => ({ ...step, index, startS: endS, endS: (endS += step.durS) }));
}

export const workoutDurationS = (steps: readonly WorkoutStep[]): number =>
  steps.reduce((sum, { durS }) => sum + durS, 0);

/** The share of the FTP that is asked for `tS` into the step. */
export const targetAt = ({ durS, from, to }: WorkoutStep, tS: number): number =>
  durS > 0 ? lerp(from, to, clamp(tS / durS, 0, 1)) : to;

export const stepMeanFraction = ({ from, to }: WorkoutStep): number => (from + to) / 2;
export const stepZone = (step: WorkoutStep): number => powerZoneIndex(stepMeanFraction(step));

/** Whether a step is an interval that is numbered and judged: work and sprints are. */
export const isHardStep = ({ kind }: WorkoutStep): boolean => kind === "work" || kind === "sprint";
export const intervalCount = (steps: readonly WorkoutStep[]): number => steps.filter(isHardStep).length;

export interface WorkoutLoad {
  /** Steady power that would be as hard as the plan, as a share of the FTP. */
  intensity: number;
  tss: number;
  durationS: number;
}

export function workoutLoad(steps: readonly WorkoutStep[]): WorkoutLoad {
  let fourths = 0;
  let durationS = 0;
  for (const step of steps) {
    for (let s = 0; s < step.durS; s++) {
      fourths += targetAt(step, s + 0.5) ** 4;
      durationS++;
    }
  }
  const intensity = durationS > 0 ? (fourths / durationS) ** 0.25 : 0;
  return { intensity, tss: trainingStress(durationS, intensity, 1), durationS };
}

const cadenceTolerance = 5;

/** Lowest and highest cadence that suit the step, both included. */
export function cadenceBand({ cadence }: WorkoutStep): [low: number, high: number] | null {
  return cadence === undefined ? null : [cadence - cadenceTolerance, cadence + cadenceTolerance];
}

export function cadenceStatus(cadenceRpm: number, step: WorkoutStep): "low" | "ok" | "high" | null {
  const band = cadenceBand(step);
  if (!band || !(cadenceRpm > 0)) return null;
  return cadenceRpm < band[0] ? "low" : cadenceRpm > band[1] ? "high" : "ok";
}

import { powerAtCadence, virtualGrade, type Drivetrain } from "../gearing";
import { clamp } from "../numbers";
import type { LiveValues, RideTarget, TrainerCommand } from "../records";
import { riderModel, rollingResistance } from "../riderModel";
import type { AppSettings, TrainerLimits } from "../settings";

/** Next to no resistance: without a target, and whenever the rider isn't in control. */
export const freeRideCommand: Readonly<TrainerCommand> = simulation(0);

/** What the trainer should do now, before any ramp. */
export function commandForTarget(
  target: RideTarget,
  settings: AppSettings,
  drivetrain: Drivetrain,
  gear: number,
  live: Pick<LiveValues, "cadenceRpm" | "trainerSpeedKmh">,
  safeLow: boolean,
): TrainerCommand {
  const { limits } = settings;
  if (safeLow) return freeRideCommand;
  switch (target.kind) {
    case "free":
      return freeRideCommand;
    case "erg":
      return { kind: "erg", watts: clampErgWatts(target.watts, limits) };
    // For this target, the trainer adds air drag itself, from the speed of its own wheel.
    case "grade":
      return simulation(clampGrade(target.pct, limits), 0.51);
    case "resistance":
      return { kind: "resistance", level: clamp(target.level, 0, 100) };
    case "ride": {
      const model = riderModel(settings);
      if (settings.shiftMethod === "erg") {
        const watts = powerAtCadence(model, drivetrain, gear, live.cadenceRpm, target.gradePct, target.windMs);
        return { kind: "erg", watts: Math.round(clampErgWatts(watts, limits)) };
      }
      const trainer = { massKg: settings.trainerMassKg, crr: rollingResistance.asphalt };
      const gradePct = virtualGrade(
        model,
        drivetrain,
        trainer,
        gear,
        live.trainerSpeedKmh / 3.6,
        target.gradePct,
        target.windMs,
      );
      return simulation(clampGrade(gradePct, limits));
    }
  }
}

function simulation(gradePct: number, cwKgM = 0): TrainerCommand {
  return { kind: "sim", gradePct, cwKgM, crr: rollingResistance.asphalt };
}

/** The grade on which the virtual rider moves. */
export function targetGrade(target: RideTarget): number {
  switch (target.kind) {
    case "ride":
      return target.gradePct;
    case "grade":
      return target.pct;
    case "erg":
      return target.gradePct ?? 0;
    default:
      return 0;
  }
}

export const clampErgWatts = (watts: number, limits: TrainerLimits): number =>
  clamp(watts, limits.minErgWatt, limits.maxWatt);
export const clampGrade = (pct: number, limits: TrainerLimits): number =>
  clamp(pct, limits.minGradePct, limits.maxGradePct);

/** Whether two commands are so alike that the rider would feel no difference. */
export function sameCommand(a: TrainerCommand, b: TrainerCommand): boolean {
  if (a.kind === "erg" && b.kind === "erg") return Math.abs(a.watts - b.watts) < 2;
  if (a.kind === "resistance" && b.kind === "resistance") return a.level === b.level;
  return (
    a.kind === "sim" &&
    b.kind === "sim" &&
    Math.abs(a.gradePct - b.gradePct) < 0.05 &&
    a.cwKgM === b.cwKgM &&
    a.windMs === b.windMs
  );
}

export function commandLabel(command: TrainerCommand): string {
  switch (command.kind) {
    case "erg":
      return `ERG ${command.watts} W`;
    case "resistance":
      return `Stufe ${command.level}`;
    case "sim":
      return `Steigung ${command.gradePct.toFixed(1)} %`;
  }
}

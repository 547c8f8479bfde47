import { roundTo } from "../../../core/numbers";
import type { ControllerAction, RideTarget } from "../../../core/records";
import type { TrainerLimits } from "../../../core/settings";
import { clampErgWatts, clampGrade } from "../../../core/trainer/commands";
import type { TrainerHub } from "../../../core/trainerHub";

export type SessionHub = Pick<TrainerHub, "live" | "settings" | "target" | "setTarget" | "vibrateAll">;

export interface RideReadings {
  /** Mean of the last three seconds. */
  power3sW: number;
  /** How many seconds the recorder has written down. */
  recordedS: number;
}

/**
 * Makes the decisions of a training ride. Time passes only in `tick`, so a pause needs nothing here. `act` and `tick`
 * return whether the ride is over.
 */
export interface TrainingSession {
  act(action: ControllerAction): boolean;
  tick(dtS: number, readings: RideReadings): boolean;
  /** Called in place of `tick` while the resistance is held low for safety. */
  wait?(): void;
}

/** Sets the trainer's target, unless it is the same already. */
function aim(hub: SessionHub, target: Extract<RideTarget, { kind: "ride" | "erg" }>): void {
  const { target: now } = hub;
  const isSame =
    target.kind === "erg"
      ? now.kind === "erg" && now.watts === target.watts
      : now.kind === "ride" && now.gradePct === target.gradePct;
  if (!isSame) hub.setTarget(target);
}

export const aimAtGrade = (hub: SessionHub, gradePct: number): void => aim(hub, { kind: "ride", gradePct });

/**
 * Asks the trainer for watts, and returns those that it will really hold. Screens and checks must use these, or nobody
 * could ever reach a target above the limit.
 */
export function aimAtWatts(hub: SessionHub, wantedW: number): number {
  const watts = clampErgWatts(wantedW, hub.settings.limits);
  aim(hub, { kind: "erg", watts });
  return watts;
}

/** Moves the grade by half a percent up or down, as far as the rider's limits go. */
export function stepGrade(gradePct: number, action: ControllerAction, limits: TrainerLimits): number {
  const step = action === "up" ? 0.5 : action === "down" ? -0.5 : 0;
  return step === 0 ? gradePct : clampGrade(roundTo(gradePct + step, 0.5), limits);
}

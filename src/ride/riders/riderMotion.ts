import { defaultDrivetrain } from "../../core/gearing";
import { approach } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import { leanAngle } from "../../core/ridePhysics";
import { positionWeights } from "../../core/riderModel";
import type { MotionState } from "../../world/records";
import { cornerBrakingMs2 } from "../../world/routes/corners";

export interface MotionInput {
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
  gradePct: number;
  /** How much the road bends, in radians per metre. */
  curvature: number;
  cornerLimitMs: number;
  ftpW: number;
}

const turn = 2 * Math.PI;
export const wheelRadiusM = defaultDrivetrain.wheelM / turn;

/** How much to brake for the corner ahead, 0 to 1. */
export function cornerBrakeTarget(speedMs: number, limitMs: number): number {
  const over = speedMs - limitMs;
  return over > 0 ? Math.min(1, (cornerBrakingMs2 * Math.min(1, over / 2) + 0.8 * over) / 5) : 0;
}

/**
 * Whether the rider is out of the saddle: for a sprint, or for a steep and heavy climb. It takes less to stay up than
 * to get up.
 */
export function nextStanding(
  standing: boolean,
  powerW: number,
  cadenceRpm: number,
  gradePct: number,
  ftpW: number,
): boolean {
  const power = finiteOr(powerW, 0);
  const cadence = finiteOr(cadenceRpm, 0);
  const usualW = ftpW > 0 ? ftpW : 200;
  if (cadence < 30 || power <= 0) return false;
  return standing
    ? (gradePct >= 3 && cadence < 82 && power >= 0.8 * usualW) || power >= 1.3 * usualW
    : (gradePct >= 5 && cadence < 75 && power >= usualW) || power >= 1.8 * usualW;
}

/** Turns what the rider does and how the road bends into how body and bike move. */
export class RiderMotion {
  readonly motion: MotionState = {
    speedMs: 0,
    crankRad: 0,
    wheelRad: 0,
    curvature: 0,
    leanRad: 0,
    cornerLimitMs: Infinity,
    cornerBrake: 0,
    standing: false,
    posture: "hoods",
    drops: 0,
    tuck: 0,
    accelMs2: 0,
  };
  /** Speed in the last step, undefined at a start. */
  #lastMs: number | undefined;

  /**
   * Forgets the last speed, so that a start doesn't count as an acceleration. Called at each start, also after a pause.
   */
  reset(): void {
    this.#lastMs = undefined;
    this.motion.accelMs2 = 0;
  }

  update(stepS: number, input: MotionInput): MotionState {
    const { motion } = this;
    const dt = clamp(finiteOr(stepS, 0), 0, 0.5);
    const speedMs = Math.max(0, finiteOr(input.speedMs, 0));
    const curvature = finiteOr(input.curvature, 0);
    motion.crankRad = (motion.crankRad + (Math.max(0, finiteOr(input.cadenceRpm, 0)) / 60) * turn * dt) % turn;
    motion.wheelRad = (motion.wheelRad + (speedMs / wheelRadiusM) * dt) % turn;
    if (dt > 0) {
      const accelMs2 = (speedMs - (this.#lastMs ?? speedMs)) / dt;
      motion.accelMs2 = approach(motion.accelMs2, clamp(accelMs2, -8, 8), dt, 0.4);
      motion.leanRad = approach(motion.leanRad, -leanAngle(speedMs, curvature), dt, 0.15);
    }
    this.#lastMs = motion.speedMs = speedMs;
    motion.curvature = curvature;
    motion.cornerLimitMs = Number.isNaN(input.cornerLimitMs) ? Infinity : input.cornerLimitMs;
    motion.cornerBrake = approach(motion.cornerBrake, cornerBrakeTarget(speedMs, motion.cornerLimitMs), dt, 0.4);
    if (motion.cornerBrake < 0.001) motion.cornerBrake = 0;
    this.#hold(input);
    return motion;
  }

  #hold(input: MotionInput): void {
    const {
      motion,
      motion: { speedMs },
    } = this;
    motion.standing = nextStanding(motion.standing, input.powerW, input.cadenceRpm, input.gradePct, input.ftpW);
    positionWeights(speedMs, input.gradePct, motion);
    motion.posture = motion.tuck > 0.5 ? "tuck" : motion.drops > 0.5 ? "drops" : "hoods";
  }
}

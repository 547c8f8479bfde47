import { clamp, roundTo } from "./numbers";
import { gravity, resistiveForce } from "./ridePhysics";
import type { RiderModel } from "./riderModel";

export interface Drivetrain {
  /** Teeth on the trainer's real chainring and cog. */
  chainring: number;
  cog: number;
  /** Circumference of the wheel. */
  wheelM: number;
  /** Turns of the wheel per turn of the crank, lowest gear first. */
  gears: readonly number[];
}

/** The mass and rolling resistance with which a trainer is assumed to simulate a grade. It adds no air drag. */
export interface TrainerModel {
  massKg: number;
  crr: number;
}

export const defaultTrainerModel: Readonly<TrainerModel> = { massKg: 75, crr: 0.004 };
export const defaultDrivetrain: Readonly<Drivetrain> = { chainring: 34, cog: 14, wheelM: 2.105, gears: gearRatios() };

/** Each gear is longer than the one before by the same factor. */
export function gearRatios(count = 24, lowest = 0.75, highest = 5.5): number[] {
  const step = (highest / lowest) ** (1 / (count - 1));
  return Array.from({ length: count }, (_, gear) => roundTo(lowest * step ** gear, 0.001));
}

/** Number of a gear as riders see it. In the program, gears count from 0. */
export const gearLabel = (gear: number): string => String(gear + 1);

/** Gear ratio of the trainer's real chainring and cog. */
export const baseRatio = (drivetrain: Drivetrain): number => drivetrain.chainring / drivetrain.cog;

export function speedAtCadence(drivetrain: Drivetrain, cadenceRpm: number, gear: number): number {
  return (cadenceRpm / 60) * drivetrain.gears[gear] * drivetrain.wheelM;
}

/** The grade that makes a simulating trainer feel like this gear on this road. */
export function virtualGrade(
  model: RiderModel,
  drivetrain: Drivetrain,
  trainer: TrainerModel,
  gear: number,
  trainerSpeedMs: number,
  gradePct: number,
  windMs = 0,
): number {
  const leverage = drivetrain.gears[gear] / baseRatio(drivetrain);
  const forceN = resistiveForce(model, Math.max(trainerSpeedMs * leverage, 0.5), gradePct, windMs);
  return ((forceN * leverage) / (trainer.massKg * gravity) - trainer.crr) * 100;
}

/** Watts that a rider needs on this road to turn this gear at this cadence. */
export function powerAtCadence(
  model: RiderModel,
  drivetrain: Drivetrain,
  gear: number,
  cadenceRpm: number,
  gradePct: number,
  windMs = 0,
): number {
  const speedMs = speedAtCadence(drivetrain, cadenceRpm, gear);
  return speedMs <= 0 ? 0 : (resistiveForce(model, speedMs, gradePct, windMs) * speedMs) / model.drivetrainEff;
}

/**
 * Estimates the cadence for trainers that don't report it. Their wheel follows the real chainring and cog, whatever the
 * virtual gear.
 */
export function estimateCadence(drivetrain: Drivetrain, trainerSpeedKmh: number, powerW: number): number {
  if (!(powerW >= 5 && trainerSpeedKmh > 1)) return 0;
  const rpm = (trainerSpeedKmh / 3.6 / (baseRatio(drivetrain) * drivetrain.wheelM)) * 60;
  return Math.round(clamp(rpm, 0, 200));
}

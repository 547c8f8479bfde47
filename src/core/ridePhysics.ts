import { clamp, finiteOr, roundTo } from "./numbers";
import { dragArea, rollingResistance, seaLevelAirDensity, type RiderModel } from "./riderModel";

export const gravity = 9.81;
/** Riders lean no further than 45°. */
export const maxLeanRad = Math.PI / 4;

const topSpeedMs = 33;
const brakeMs2 = 5;
const longestStepS = 0.05;
/** Some trainers report a few watts while nobody pedals. */
const leastPedallingW = 5;

/** In kg/m³. */
export function airDensity(altitudeM: number): number {
  return seaLevelAirDensity * (1 - 2.25577e-5 * clamp(finiteOr(altitudeM, 0), -500, 9000)) ** 4.2559;
}

/** In newtons; negative when a tail wind pushes. */
export function airDrag(model: RiderModel, speedMs: number, gradePct: number, windMs = 0): number {
  const airMs = speedMs + windMs;
  return 0.5 * (model.rhoKgM3 ?? seaLevelAirDensity) * dragArea(model, speedMs, gradePct) * airMs * Math.abs(airMs);
}

/** In newtons: slope, rolling and air. Nothing rolls at a standstill, but the slope still pulls. */
export function resistiveForce(model: RiderModel, speedMs: number, gradePct: number, windMs = 0): number {
  const slopeRad = Math.atan(gradePct / 100);
  const weightN = model.massKg * gravity;
  const rollingN = speedMs > 0.01 ? weightN * Math.cos(slopeRad) * model.crr : 0;
  return weightN * Math.sin(slopeRad) + rollingN + airDrag(model, speedMs, gradePct, windMs);
}

export function powerAtSpeed(model: RiderModel, speedMs: number, gradePct: number, windMs = 0): number {
  return (resistiveForce(model, speedMs, gradePct, windMs) * speedMs) / model.drivetrainEff;
}

/**
 * The speed that this power holds, in m/s. It is found in 60 steps, so callers that need it often should keep the
 * results.
 */
export function speedForPower(model: RiderModel, powerW: number, gradePct: number, windMs = 0): number {
  if (powerW <= 0 && gradePct >= 0) return 0;
  let low = 0;
  let high = 40;
  for (let i = 0; i < 60; i++) {
    const middle = (low + high) / 2;
    if (powerAtSpeed(model, middle, gradePct, windMs) < powerW) low = middle;
    else high = middle;
  }
  return (low + high) / 2;
}

/**
 * The least speed by which power is divided, since its force would be infinite at a standstill. It is 1 m/s, but lower
 * for riders who can hold less than 1.5 m/s uphill: they would get going very slowly or never. They start with half as
 * much force again as holds them back, which also makes up for moments without power.
 */
function leastDrivenMs(model: RiderModel, powerW: number, gradePct: number, windMs: number): number {
  if (gradePct <= 0 || powerW < leastPedallingW) return 1;
  const heldMs = powerW / powerAtSpeed(model, 1, gradePct, windMs);
  return heldMs > 0 ? Math.min(1, heldMs / 1.5) : 1;
}

/** The speed `stepS` later. `brakeWish` is 0 to 1. */
export function integrateSpeed(
  model: RiderModel,
  speedMs: number,
  powerW: number,
  gradePct: number,
  stepS: number,
  windMs = 0,
  brakeWish = 0,
): number {
  const inertiaKg = model.massKg + (model.rotKg ?? 1.4);
  const wheelW = Math.max(0, finiteOr(powerW, 0)) * model.drivetrainEff;
  const brakingMs2 = clamp(finiteOr(brakeWish, 0), 0, 1) * brakeMs2;
  const durationS = Math.max(0, finiteOr(stepS, 0));
  const steps = Math.max(1, Math.ceil(durationS / longestStepS));
  const leastMs = leastDrivenMs(model, powerW, gradePct, windMs);
  let speed = clamp(finiteOr(speedMs, 0), 0, topSpeedMs);
  for (let i = 0; i < steps; i++) {
    // Rolling resistance applies even at a standstill, or riders would creep.
    const driveN = wheelW / Math.max(speed, leastMs) - resistiveForce(model, Math.max(speed, 0.02), gradePct, windMs);
    const gainMs2 = driveN / inertiaKg - (speed > 0 ? brakingMs2 : 0);
    speed = clamp(speed + (gainMs2 * durationS) / steps, 0, topSpeedMs);
  }
  return speed;
}

/**
 * What to add to the grade, in %, so that it feels as if the air drag were multiplied by `dragRatio`: in thin air, or
 * behind another rider.
 */
export function dragGradeOffset(model: RiderModel, speedMs: number, gradePct: number, dragRatio: number): number {
  const dragN = airDrag(model, Math.max(0, finiteOr(speedMs, 0)), gradePct);
  return ((finiteOr(dragRatio, 0) - 1) * dragN * 100) / (model.massKg * gravity);
}

/** What to add to the grade, in %, so that it feels like this surface instead of asphalt. */
export function rollingGradeOffset(crr: number, baseCrr: number = rollingResistance.asphalt): number {
  return roundTo((crr - baseCrr) * 100, 0.01);
}

/** How far a rider leans into a bend, in radians. The sign is that of the curvature. */
export function leanAngle(speedMs: number, curvaturePerM: number, capRad = maxLeanRad): number {
  return clamp(Math.atan((finiteOr(speedMs, 0) ** 2 * finiteOr(curvaturePerM, 0)) / gravity), -capRad, capRad);
}

/** Highest speed in a bend at this lean, in m/s: infinite on a straight, 0 without a radius. */
export function cornerSpeed(radiusM: number, capRad = maxLeanRad): number {
  return radiusM > 0 ? Math.sqrt(gravity * radiusM * Math.tan(capRad)) : 0;
}

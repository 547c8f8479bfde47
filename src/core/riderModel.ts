import { lerp } from "./easing";
import { clamp } from "./numbers";

/** In m², by the rider's position. */
export const dragAreas = { hoods: 0.4, drops: 0.32, tuck: 0.27 } as const;
export const rollingResistance = { asphalt: 0.004, cobbles: 0.01, gravel: 0.008, looseGravel: 0.019 } as const;

export type RidingPosition = keyof typeof dragAreas;

export interface RiderModel {
  /** Rider and bike together. */
  massKg: number;
  /** Drag area; counts only when the posture isn't `auto`. */
  cdaM2: number;
  crr: number;
  /** Share of the rider's power that reaches the wheel. */
  drivetrainEff: number;
  /** With `auto`, the rider bends down at speed, and further on fast descents. */
  posture: string;
  /** What the rotating parts add to the inertia, in kg, 1.4 unless given. They add nothing to the weight. */
  rotKg?: number;
  /** Air density, that of sea level unless given. */
  rhoKgM3?: number;
}

/** In kg/m³. */
export const seaLevelAirDensity = 1.225;

export const defaultRiderModel: Readonly<RiderModel> = {
  massKg: 83,
  cdaM2: dragAreas.drops,
  crr: rollingResistance.asphalt,
  drivetrainEff: 0.975,
  posture: "auto",
  rotKg: 1.4,
  rhoKgM3: seaLevelAirDensity,
};

/** Fills and returns `out`. */
export function riderModel(
  { riderKg, bikeKg }: { riderKg: number; bikeKg: number },
  out: RiderModel = { ...defaultRiderModel },
): RiderModel {
  out.massKg = riderKg + bikeKg;
  return out;
}

const ramp = (value: number, from: number, to: number) => clamp((value - from) / (to - from), 0, 1);
const dropsWeight = (speedMs: number) => ramp(speedMs, 6.9, 8.9);
const tuckWeight = (speedMs: number, gradePct: number) => ramp(speedMs, 15.3, 18.1) * ramp(-gradePct, 2, 4);

/**
 * How far the rider has gone down into the drops, and from there into the tuck: 0 to 1 each. Fills and returns `out`.
 */
export function positionWeights<T extends { drops?: number; tuck?: number }>(
  speedMs: number,
  gradePct: number,
  out: T,
): T {
  out.drops = dropsWeight(speedMs);
  out.tuck = tuckWeight(speedMs, gradePct);
  return out;
}

export function ridingPosition(speedMs: number, gradePct: number): RidingPosition {
  if (tuckWeight(speedMs, gradePct) > 0.5) return "tuck";
  return dropsWeight(speedMs) > 0.5 ? "drops" : "hoods";
}

/** Drag coefficient times frontal area, in m². */
export function dragArea(model: RiderModel, speedMs: number, gradePct: number): number {
  if (model.posture !== "auto") return model.cdaM2;
  const upright = lerp(dragAreas.hoods, dragAreas.drops, dropsWeight(speedMs));
  return lerp(upright, dragAreas.tuck, tuckWeight(speedMs, gradePct));
}

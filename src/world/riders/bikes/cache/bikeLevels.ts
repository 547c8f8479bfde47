import type { BikeLevel } from "../../../records";

export const bikeLevels: readonly BikeLevel[] = ["medium", "low", "far"];

/**
 * Distances in metres: nearer than `medium` a bike is drawn finely, beyond `far` plainly. `band` is the share by which
 * either must be passed before the level changes, so that it doesn't change to and fro.
 */
export const bikeLevelThresholds = { medium: 16, far: 32, band: 0.15 };

/**
 * Chooses how finely a bike is drawn from so many metres away. Only the few bikes with `isFine` may have the level
 * `medium`.
 */
export function bikeLevelFor(awayM: number, level: BikeLevel | undefined, isFine: boolean): BikeLevel {
  const { medium, far, band } = bikeLevelThresholds;
  const isNear = level === "medium" ? awayM <= medium * (1 + band) : awayM < medium * (1 - band);
  if (isNear) return isFine ? "medium" : "low";
  const isFar = level === "medium" || level === "low" ? awayM > far * (1 + band) : awayM >= far * (1 - band);
  return isFar ? "far" : "low";
}

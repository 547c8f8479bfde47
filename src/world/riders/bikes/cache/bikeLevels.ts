import type { BikeLevel } from "../../../records";

export const bikeLevels: readonly BikeLevel[] = ["medium", "low", "far"];

/** Metres. Nearer than `medium` a bike is drawn finely, beyond `far` plainly; a level lasts that share longer than it would begin. */
export const bikeLevelThresholds = { medium: 16, far: 32, band: 0.15 };

/** How finely a bike is drawn from so many metres away. `isFine` for the few that may be drawn with all they have. */
export function bikeLevelFor(awayM: number, level: BikeLevel | undefined, isFine: boolean): BikeLevel {
  const { medium, far, band } = bikeLevelThresholds;
  const isNear = level === "medium" ? awayM <= medium * (1 + band) : awayM < medium * (1 - band);
  if (isNear) return isFine ? "medium" : "low";
  const isFar = level === "medium" || level === "low" ? awayM > far * (1 + band) : awayM >= far * (1 - band);
  return isFar ? "far" : "low";
}

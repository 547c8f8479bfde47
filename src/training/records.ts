// What training, rides and games exchange about a ride: records without behaviour.

/**
 * One recorded second; pauses are left out. Stored rides keep the fields they were recorded with, so a new field has to
 * be optional.
 */
export interface RideSample {
  /** Position in the world in metres; either both values or neither. */
  xM?: number;
  zM?: number;
  /** Counts from 0; the sample tells of the moment `s + 1` seconds after the start. */
  s: number;
  powerW: number;
  cadenceRpm: number;
  heartRateBpm: number | null;
  speedMs: number;
  distanceM: number;
  gradePct: number;
  /** Height above the start in metres. */
  altM: number;
  /** Index of the gear, from 0. */
  gear: number;
}

export const rideKinds = ["free", "world", "workout", "game"] as const;
export type RideKind = (typeof rideKinds)[number];

/** A ride without its samples: what lists show. */
export interface RideMeta {
  /** The start time in ms as a text. */
  id: string;
  kind: RideKind;
  title: string;
  /** Key of the course, with its laps and how it was ridden, or id of the workout. */
  routeId?: string;
  startedAt: number;
  ftpW: number;
  durationS: number;
  distanceM: number;
  avgPowerW: number;
  maxPowerW: number;
  avgHr: number | null;
  ascentM: number;
  /** The work in kJ, which is about what the body burns in kcal. */
  kcal: number;
}

/** What is known of a ride before its first second. */
export type RideHead = Pick<RideMeta, "id" | "kind" | "title" | "routeId" | "startedAt" | "ftpW">;

/** Shorter rides are neither stored nor awarded. */
export const shortestRideS = 60;

export interface RideRecord extends RideMeta {
  samples: readonly RideSample[];
}

export type WorkoutCategory =
  | "recovery"
  | "endurance"
  | "zone"
  | "tempo"
  | "sweetspot"
  | "threshold"
  | "vo2"
  | "sprint"
  | "mixed";
export type StepKind = "warm" | "work" | "rest" | "cool" | "steady" | "sprint";

/** All targets are shares of the FTP. */
export interface WorkoutStep {
  kind: StepKind;
  durS: number;
  from: number;
  /** The target moves evenly from `from` to here. */
  to: number;
  /** Wanted cadence in rpm. */
  cadence?: number;
}

export interface Workout {
  /** Stored rides carry it as their `routeId`. */
  id: string;
  category: WorkoutCategory;
  /** Name in the current language. */
  name: () => string;
  description: () => string;
  /** Never empty. */
  steps: readonly WorkoutStep[];
}

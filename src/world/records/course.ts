import type { MarkKind } from "../../core/rideEvents";

/** A timed stretch of a lap. */
export interface CourseMark {
  kind: MarkKind;
  startM: number;
  endM: number;
  gainM: number;
  gradePct: number;
}

/** Something to collect. Its distance counts over all laps. */
export interface Pickup {
  id: number;
  distM: number;
  latM: number;
  kind: "ring" | "boost";
  taken: boolean;
  /** Time of the frame in which it was taken, as in `RideFrame.time`; missing before. */
  takenAt?: number;
}

/** The next bend of at least 35°. */
export interface TurnInfo {
  inM: number;
  /** 1 for a right turn, −1 for a left one. */
  dir: -1 | 1;
  angleDeg: number;
  sharp: boolean;
}

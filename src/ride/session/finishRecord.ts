import type { WorldAward } from "../../training/progress/segmentSession";
import type { RideRecord } from "../../training/records";

/** How a ride ended. */
export interface FinishRecord {
  timeS: number;
  distM: number;
  avgPowerW: number;
  ascentM: number;
  collect: boolean;
  points: number;
  rings: number;
  ringsTotal: number;
  /** Seconds behind the ghost, negative when the rider was faster. */
  ghostDeltaS: number | null;
  prevBestS: number | null;
  newBest: boolean;
  /** Whether the ride was long enough to be kept. */
  saved: boolean;
  /** Whether the ride really is on the disk. Never rejects. */
  stored: Promise<boolean>;
  event: { late: boolean; offline: boolean } | null;
  /** Whether the rider ended the ride before the line. */
  early: boolean;
  ride: RideRecord | null;
  award: WorldAward | null;
}

/**
 * Seconds between a new best time and the one before, negative. Taken from the ride's display, if it counted them. Null
 * without a new best, or without one before.
 */
export function recordGain({
  newBest,
  timeS,
  ghostDeltaS,
  prevBestS,
}: Pick<FinishRecord, "newBest" | "timeS" | "ghostDeltaS" | "prevBestS">): number | null {
  return newBest ? (ghostDeltaS ?? (prevBestS === null ? null : timeS - prevBestS)) : null;
}

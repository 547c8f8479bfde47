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
  /** Long enough to be kept. */
  saved: boolean;
  /** Whether it really is on the disk. Never rejects. */
  stored: Promise<boolean>;
  event: { late: boolean; offline: boolean } | null;
  /** Ended by the rider before the line. */
  early: boolean;
  ride: RideRecord | null;
  award: WorldAward | null;
}

/** What a new best time gained, as the ride's display counted it; null where there is none to compare with. */
export function recordGain({
  newBest,
  timeS,
  ghostDeltaS,
  prevBestS,
}: Pick<FinishRecord, "newBest" | "timeS" | "ghostDeltaS" | "prevBestS">): number | null {
  return newBest ? (ghostDeltaS ?? (prevBestS === null ? null : timeS - prevBestS)) : null;
}

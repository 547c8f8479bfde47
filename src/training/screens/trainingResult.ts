import type { RideRecord } from "../records";
import type { TestEnd } from "../workouts/rampTest";

export interface FtpTestResult {
  bestMinuteW: number | null;
  /** Null when the test gave no result. */
  ftpW: number | null;
  reason: TestEnd;
  /** Left out by the ramp test. */
  method?: "20min";
  avgW?: number | null;
}

/** What a training ride hands on when it ends. */
export interface TrainingResult {
  /** Null when nothing was recorded. */
  ride: RideRecord | null;
  /** Whether the ride is stored for certain. Never rejects. */
  saved: Promise<boolean>;
  ftp?: FtpTestResult;
}

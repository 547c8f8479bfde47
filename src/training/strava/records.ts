/** What this device knows of the rider's link with Strava. */
export interface StravaAccount {
  /** A name to show, may be empty. */
  athlete: string;
  /** Whether every ride is uploaded by itself. */
  auto: boolean;
  /** Whether Strava refuses access until the rider links anew. */
  expired: boolean;
}

/** The upload of one ride. */
export interface StravaJob {
  state: "queued" | "processing" | "done" | "error";
  /** Strava's number for a file that it is still reading. */
  uploadId?: string;
  activityId?: string;
  /**
   * Strava's own words, the fault that kept the ride's file from being written, or "server" when Strava was out of
   * reach too often.
   */
  error?: string;
  /** How many tries have failed. */
  tries: number;
  /** When the state was reached, in ms. While it waits in the queue: when the last try failed. */
  at: number;
}

/** The state of each upload, by the ride's id. */
export type StravaJobs = ReadonlyMap<string, StravaJob>;

/**
 * Why linking has failed. `denied`, `scope`: the rider said no. `config`, `exchange`: the service couldn't. `state`:
 * this device hadn't asked for it, or too long ago.
 */
export type StravaAuthError = "denied" | "scope" | "exchange" | "config" | "state";

export interface StravaState {
  /** Whether the service that trades the tokens answers. */
  server: "checking" | "ok" | "off";
  account: StravaAccount | null;
  jobs: StravaJobs;
  authError: StravaAuthError | null;
  connecting: boolean;
  notice: "connected" | null;
  /** Counts how often the rider came back from Strava's page. */
  returnSeq: number;
}

export const isLinked = ({ account }: StravaState): boolean => account !== null && !account.expired;

/** Returns the ids of rides whose upload isn't finished, oldest first. */
export function pendingJobIds(jobs: StravaJobs): string[] {
  return [...jobs]
    .filter(([, { state }]) => state === "queued" || state === "processing")
    .map(([id]) => id)
    .toSorted((a, b) => Number(a) - Number(b));
}

import type { AccountClient } from "../../account/client/accountClient";
import type { httpRequest } from "../../core/http";
import type { TextStore } from "../../core/storage";
import type { RideRecord } from "../records";
import type { StravaConfig } from "./config";

export interface StravaParts {
  config: StravaConfig;
  texts: Pick<TextStore, "get" | "set">;
  /** Account service, which keeps the tokens for all of the rider's devices. */
  client: Pick<AccountClient, "stravaStatus" | "stravaLink" | "stravaAccess" | "stravaUnlink">;
  http: typeof httpRequest;
  loadRide: (id: string) => Promise<RideRecord | null>;
  /** FTP to use for rides that have none stored. */
  ftpW: () => number;
  clock: StravaClock;
}

export interface StravaClock {
  now(): number;
  wait(ms: number): Promise<void>;
  /** Calls `run` after a while. Returns a function that cancels this. */
  later(ms: number, run: () => void): () => void;
}

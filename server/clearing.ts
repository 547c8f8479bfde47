import { describeFault, type Log } from "./http/log";
import type { Database } from "./storage/database";

const hourMs = 3_600_000;
/** Machines put their clocks right by less than this again and again. */
const usualStepMs = 60_000;
/** Before the first look of the hourly job. */
const doubtAfterStartMs = hourMs / 2;
const doubtAfterJumpMs = 24 * hourMs;

export interface Clocks {
  now: () => number;
  /** Milliseconds since any moment, whatever happens to the machine's clock. */
  steadyNow: () => number;
}

/** Gives whether the machine's clock can be trusted: it may have jumped a year ahead, and be back in a minute. */
export function watchClock({ now, steadyNow }: Clocks): () => boolean {
  let lead = now() - steadyNow();
  let trustedFrom = steadyNow() + doubtAfterStartMs;
  return () => {
    const newLead = now() - steadyNow();
    if (Math.abs(newLead - lead) > usualStepMs) trustedFrom = steadyNow() + doubtAfterJumpMs;
    lead = newLead;
    return steadyNow() >= trustedFrom;
  };
}

export interface ClearingOptions {
  database: Database;
  now: () => number;
  isClockTrusted: () => boolean;
  log: Log;
  /** Each deletes what has been kept long enough at this time. Nothing else may delete by the clock what can't be had again. */
  clear: readonly ((nowMs: number) => void)[];
}

/** Clears up once an hour, from an hour after the start on: until then, all who were riding before it have come back. Gives what ends that. */
export function clearHourly({ database, now, isClockTrusted, log, clear }: ClearingOptions): () => void {
  const clearing = setInterval(() => {
    try {
      if (isClockTrusted()) for (const each of clear) each(now());
      database.emptyLog();
    } catch (fault) {
      log(`What is old wasn't cleared up: ${describeFault(fault)}`);
    }
  }, hourMs);
  return () => clearInterval(clearing);
}

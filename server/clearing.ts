import { describeFault, type Log } from "./http/log";
import type { Database } from "./storage/database";

const hourMs = 3_600_000;
/** Corrections of the machine's clock by less than this are usual. */
const usualStepMs = 60_000;
/** How long the clock isn't trusted after a start. It ends before the hourly job first runs. */
const doubtAfterStartMs = hourMs / 2;
const doubtAfterJumpMs = 24 * hourMs;

export interface Clocks {
  now: () => number;
  /** Milliseconds since some fixed moment, whatever happens to the machine's clock. */
  steadyNow: () => number;
}

/**
 * Returns a function that tells whether the machine's clock can be trusted: it may have jumped a year ahead, and be
 * back in a minute.
 */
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
  /**
   * Functions that delete what has expired at the given time. Only they may delete irreplaceable data by the clock,
   * since they run only while it can be trusted.
   */
  clear: readonly ((nowMs: number) => void)[];
}

/**
 * Clears up once an hour, first an hour after the start: by then, all who were riding before it have come back. Returns
 * a function that ends this.
 */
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

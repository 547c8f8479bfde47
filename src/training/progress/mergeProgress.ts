import { entryOf, type ProgressRecord, type SegmentBest } from "./progressRecord";

/** This device's record and the account's copy in one. Neither changes. */
export function mergeProgress(local: ProgressRecord, remote: ProgressRecord): ProgressRecord {
  return {
    v: 1,
    deviceId: local.deviceId,
    accountId: local.accountId ?? remote.accountId,
    updatedAt: Math.max(local.updatedAt, remote.updatedAt),
    segments: joined(local.segments, remote.segments, (ours, theirs) => ({
      ...better(ours, theirs),
      tries: Math.max(ours.tries, theirs.tries),
    })),
    ledger: joined(local.ledger, remote.ledger, (ours) => ours),
    badges: joined(local.badges, remote.badges, (ours, theirs) => (theirs.at < ours.at ? theirs : ours)),
    cosmetics: remote.cosmetics.updatedAt > local.cosmetics.updatedAt ? remote.cosmetics : local.cosmetics,
  };
}

/**
 * Returns the faster time. Of equal ones it is the earlier one, on every device: else each would send its own again and
 * again.
 */
function better(ours: SegmentBest, theirs: SegmentBest): SegmentBest {
  const wins = theirs.timeS - ours.timeS || theirs.at - ours.at;
  return wins < 0 ? theirs : ours;
}

function joined<T>(
  local: Readonly<Record<string, T>>,
  remote: Readonly<Record<string, T>>,
  both: (ours: T, theirs: T) => T,
): Record<string, T> {
  const entries = new Map(Object.entries(local));
  for (const [key, theirs] of Object.entries(remote)) {
    const ours = entryOf(local, key);
    entries.set(key, ours === undefined ? theirs : both(ours, theirs));
  }
  return Object.fromEntries(entries);
}

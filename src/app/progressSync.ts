import { isPlainObject } from "../account/client/values";
import type { SyncSource } from "../account/sync/syncDocument";
import { mergeProgress } from "../training/progress/mergeProgress";
import { parseProgressRecord } from "../training/progress/parseProgress";
import type { ProgressRecord } from "../training/progress/progressRecord";
import type { ProgressStore } from "../training/progress/progressStore";

/**
 * The rider's progress as a document to sync. What a newer version of the program has stored is read, but never
 * overwritten.
 */
export function progressSyncSource(store: ProgressStore): SyncSource<ProgressRecord> {
  let isNewerElsewhere = false;
  return {
    key: "progress",
    read: () => store.data,
    write: (record) => store.adopt(record),
    parse(value) {
      if (!isPlainObject(value)) return null;
      const { data, newer } = parseProgressRecord(value);
      isNewerElsewhere ||= newer;
      return data;
    },
    merge: (local, remote) => mergeProgress(local, remote),
    // These fields tell of the device, not of the rider, so their changes don't count.
    norm: (record) => ({ ...record, deviceId: "", accountId: null, updatedAt: 0 }),
    canPush: () => !store.frozen && !isNewerElsewhere,
    onChange: (listener) => store.changed.on(listener),
  };
}

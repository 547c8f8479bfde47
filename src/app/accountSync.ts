import { getAccountState, onAccountState, onOnlineSignIn, setSyncFlush } from "../account/session/accountSession";
import { onConnected } from "../account/session/connection";
import { accountClient } from "../account/session/programClient";
import { settingsSyncSource } from "../account/sync/settingsSource";
import { startSync } from "../account/sync/startSync";
import type { Unsubscribe } from "../core/emitter";
import { syncedRiderKeys, syncedSettingsKeys } from "../core/settings";
import { pageStore } from "../core/storage";
import { trainerHub } from "../core/trainerHub";
import { progressStore } from "../training/progress/progressStore";
import { progressSyncSource } from "./progressSync";

const settingsSources = [
  settingsSyncSource("settings", syncedSettingsKeys, trainerHub),
  settingsSyncSource("rider", syncedRiderKeys, trainerHub),
] as const;

let isInstalled = false;

/** Runs while a signed-in rider uses the program. The hub has to hold the stored settings already. */
export function installAccountSync(): Unsubscribe {
  if (isInstalled) return () => {};
  isInstalled = true;
  const stop = startSync({
    // Settings are synced first: on a slow line, years of rides take minutes, but a first ride on a new device needs
    // the rider's weight.
    sources: [...settingsSources, progressSyncSource(progressStore)],
    client: accountClient,
    session: { getAccountState, onAccountState, onOnlineSignIn, setSyncFlush },
    store: pageStore,
    onConnected,
  });
  return () => {
    stop();
    isInstalled = false;
  };
}

import { useSyncExternalStore } from "react";
import { progressStore, type ProgressStore } from "./progressStore";

let changes = 0;
progressStore.changed.on(() => {
  changes++;
});
const listen = (notify: () => void) => progressStore.changed.on(notify);

/** Draws the component anew whenever the rider's progress changes. */
export function useProgress(): ProgressStore {
  useSyncExternalStore(listen, () => changes);
  return progressStore;
}

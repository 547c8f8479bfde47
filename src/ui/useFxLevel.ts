import { useSyncExternalStore } from "react";
import { fxLevelStore, type FxLevel } from "../core/feedback/fxLevel";

const listen = (notify: () => void) => fxLevelStore.onChange.on(notify);
const setLevel = (level: FxLevel) => fxLevelStore.set(level);

export function useFxLevel(): [FxLevel, (level: FxLevel) => void] {
  return [useSyncExternalStore(listen, () => fxLevelStore.level), setLevel];
}

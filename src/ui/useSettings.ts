import { useSyncExternalStore } from "react";
import type { AppSettings } from "../core/settings";
import { trainerHub } from "../core/trainerHub";

const listen = (notify: () => void) => trainerHub.onChange.on(notify);

/** Draws the component anew when a setting changes, and not for each live value. */
export function useSettings(): Readonly<AppSettings> {
  return useSyncExternalStore(listen, () => trainerHub.settings);
}

import { useSyncExternalStore } from "react";
import type { AppSettings, TrainerLimits } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";

const listen = (notify: () => void) => trainerHub.onChange.on(notify);

/** Draws the component anew when a setting changes, and not for each live value. */
export function useSettings(): Readonly<AppSettings> {
  return useSyncExternalStore(listen, () => trainerHub.settings);
}

/** Applies and stores them at once. */
export function changeSettings(changed: Partial<AppSettings>): void {
  trainerHub.applySettings({ ...trainerHub.settings, ...changed });
}

export function changeLimits(changed: Partial<TrainerLimits>): void {
  changeSettings({ limits: { ...trainerHub.settings.limits, ...changed } });
}

import type { AppSettings } from "../core/settings";
import { trainerHub } from "../core/trainerHub";
import { useHubValue } from "./useTrainerHub";

/** Draws the component anew when a setting changes. */
export const useSettings = (): Readonly<AppSettings> => useHubValue(({ settings }) => settings);

/** Applies and stores them at once. */
export function changeSettings(changed: Partial<AppSettings>): void {
  trainerHub.applySettings({ ...trainerHub.settings, ...changed });
}

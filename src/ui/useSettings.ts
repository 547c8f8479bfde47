import type { AppSettings } from "../core/settings";
import { trainerHub } from "../core/trainerHub";
import { useHubValue } from "./useTrainerHub";

/** Re-renders the component when a setting changes. */
export const useSettings = (): Readonly<AppSettings> => useHubValue(({ settings }) => settings);

/** Applies and stores the changed settings at once. */
export function changeSettings(changed: Partial<AppSettings>): void {
  trainerHub.applySettings({ ...trainerHub.settings, ...changed });
}

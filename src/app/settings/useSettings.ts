import type { AppSettings, TrainerLimits } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";

export { useSettings } from "../../ui/useSettings";

/** Applies and stores them at once. */
export function changeSettings(changed: Partial<AppSettings>): void {
  trainerHub.applySettings({ ...trainerHub.settings, ...changed });
}

export function changeLimits(changed: Partial<TrainerLimits>): void {
  changeSettings({ limits: { ...trainerHub.settings.limits, ...changed } });
}

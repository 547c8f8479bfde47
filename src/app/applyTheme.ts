import type { AppSettings } from "../core/settings";

/** Without the attribute, the page follows the system's colours. */
export function applyTheme(theme: AppSettings["theme"]): void {
  if (theme === "system") delete document.documentElement.dataset.theme;
  else document.documentElement.dataset.theme = theme;
}

import { useSyncExternalStore } from "react";
import { currentLanguage, onLanguageChange, type Language } from "../i18n/translate";

/** Re-renders the component when the language changes. */
export function useLanguage(): Language {
  return useSyncExternalStore(onLanguageChange, currentLanguage);
}

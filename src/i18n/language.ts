import { Emitter, type Unsubscribe } from "../core/emitter";

export type Language = "de" | "en";
export type LanguageChoice = "system" | Language;

const changes = new Emitter();
let language = browserLanguage();

/** German where the browser prefers it, and outside of any page; otherwise English. */
export function browserLanguage(): Language {
  if (typeof document === "undefined") return "de";
  return navigator.language?.toLowerCase().startsWith("de") ? "de" : "en";
}

export function currentLanguage(): Language {
  return language;
}

/**
 * Locale for the browser's formatters. English is the British one: like German, it has a 24-hour clock and puts the day
 * before the month.
 */
export function currentLocale(): "de-DE" | "en-GB" {
  return language === "de" ? "de-DE" : "en-GB";
}

export function setLanguage(choice: LanguageChoice): void {
  const next = choice === "system" ? browserLanguage() : choice;
  if (next === language) return;
  language = next;
  if (typeof document !== "undefined") document.documentElement.lang = next;
  changes.emit();
}

export function onLanguageChange(listener: () => void): Unsubscribe {
  return changes.on(listener);
}

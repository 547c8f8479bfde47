import { coreTexts } from "./english/core";

/** What the program shows is written in German; that text is the key of its English form. */
export type TextKey = keyof typeof englishTexts;
export type Language = "de" | "en";

const englishTexts = { ...coreTexts };

/** German where the browser prefers it, and outside of any page; otherwise English. */
export function browserLanguage(): Language {
  if (typeof document === "undefined") return "de";
  return navigator.language?.toLowerCase().startsWith("de") ? "de" : "en";
}

const language = browserLanguage();

export function currentLanguage(): Language {
  return language;
}

export function translate(key: TextKey): string {
  return language === "de" ? key : englishTexts[key];
}

import { englishTexts, type TextKey } from "./english";
import { englishMeanings } from "./english/meanings";
import { currentLanguage } from "./language";

export {
  currentLanguage,
  currentLocale,
  onLanguageChange,
  setLanguage,
  type Language,
  type LanguageChoice,
} from "./language";
export type { TextKey };

type Meanings = typeof englishMeanings;
/** Names of the placeholders in a text: "n" for "{n} km". */
type Placeholder<Text extends string> = Text extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Placeholder<Rest>
  : never;

const english: ReadonlyMap<string, string> = new Map(Object.entries(englishTexts));

/**
 * Translates a text into the current language. Call this while a screen renders, never when a table is defined: tables
 * hold the German text as `TextKey`.
 */
export function translate(key: TextKey): string {
  return translateMessage(key);
}

/** Translates a German word that has several meanings, by the one that is meant. */
export function translateAs<Key extends keyof Meanings>(key: Key, meaning: keyof Meanings[Key] & string): string {
  const meanings: Readonly<Record<string, string>> = englishMeanings[key];
  return currentLanguage() === "de" ? key : meanings[meaning];
}

/**
 * Translates a text that is only known at run time, such as an error's message. Without an English form, it stays as it
 * is.
 */
export function translateMessage(text: string): string {
  return currentLanguage() === "de" ? text : (english.get(text) ?? text);
}

/**
 * Translates a text and fills in "{name}" with the value of that name. Callers format numbers with `formatNumber`
 * first, unless they are whole counts.
 */
export function translateFormat<Key extends TextKey>(
  key: Key,
  values: Readonly<Record<Placeholder<Key>, string | number | boolean | null | undefined>>,
): string {
  return translate(key).replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name as Placeholder<Key>] ?? placeholder) : placeholder,
  );
}

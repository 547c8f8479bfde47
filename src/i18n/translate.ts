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
/** The names in a text's braces. */
type Placeholder<Text extends string> = Text extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Placeholder<Rest>
  : never;

const english: ReadonlyMap<string, string> = new Map(Object.entries(englishTexts));

/** Called when a screen is drawn, never when a table is defined: tables hold the German text as `TextKey`. */
export function translate(key: TextKey): string {
  return translateMessage(key);
}

/** For a German word that usually means something else. */
export function translateAs<Key extends keyof Meanings>(key: Key, meaning: keyof Meanings[Key] & string): string {
  const meanings: Readonly<Record<string, string>> = englishMeanings[key];
  return currentLanguage() === "de" ? key : meanings[meaning];
}

/** For a text that arrives as a value, like an error's message. Without an English form it stays as it is. */
export function translateMessage(text: string): string {
  return currentLanguage() === "de" ? text : (english.get(text) ?? text);
}

/** Fills "{name}" with the value of that name. Numbers go through `formatNumber` first, unless they are whole counts. */
export function translateFormat<Key extends TextKey>(
  key: Key,
  values: Readonly<Record<Placeholder<Key>, string | number | boolean | null | undefined>>,
): string {
  return translate(key).replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name as Placeholder<Key>] ?? placeholder) : placeholder,
  );
}

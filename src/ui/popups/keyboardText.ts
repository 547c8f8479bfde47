import type { Language } from "../../i18n/translate";

export type KeyboardEdit = { kind: "char"; ch: string } | { kind: "space" } | { kind: "back" };

/** Texts that aren't made of words. They need special characters, and no capital to begin with. */
export type TextPurpose = "address" | "password";

const keyboardLayouts: Record<Language, readonly string[]> = {
  de: ["1234567890ß", "qwertzuiopü", "asdfghjklöä", "yxcvbnm-_."],
  en: ["1234567890", "qwertyuiop", "asdfghjkl", "zxcvbnm-_."],
};

/** Characters as people count them: an emoji is one. */
export const characters = (text: string): string[] => Array.from(text);

/**
 * Rows of special characters for passwords, which were often made up on other keyboards. They are equally long with and
 * without shift, so that no key disappears while it has the focus.
 */
const passwordRows = (shift: boolean) => ["!?@#$%&*+=/", shift ? "[]{}\\|`§°€£" : "\"'(),:;<>^~"];

export function keyboardRows(language: Language, shift: boolean, purpose?: TextPurpose): string[][] {
  const letters = keyboardLayouts[language].map((row) =>
    characters(row).map((character) => {
      const capital = character.toUpperCase();
      // The capital of ß would be two letters.
      return shift && characters(capital).length === 1 ? capital : character;
    }),
  );
  if (purpose === "address") letters[3].push(shift ? "+" : "@");
  return purpose === "password" ? [...letters, ...passwordRows(shift).map(characters)] : letters;
}

export function editKeyboardText(text: string, edit: KeyboardEdit, limit?: number): string {
  if (edit.kind === "back") return characters(text).slice(0, -1).join("");
  const longer = text + (edit.kind === "space" ? " " : edit.ch);
  return limit !== undefined && characters(longer).length > limit ? text : longer;
}

/** Whether the next letter should be a capital: at the start of the text and after every space. */
export function keyboardAutoShift(text: string): boolean {
  return text === "" || text.endsWith(" ");
}

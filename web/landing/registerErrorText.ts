import type { AccountErrorCode } from "../../src/account/client/errors";

export type PageLanguage = "de" | "en";

const texts: Partial<Record<AccountErrorCode, Record<PageLanguage, string>>> = {
  email_taken: { de: "Für diese E-Mail gibt es schon ein Konto.", en: "There is already an account for this email." },
  weak_password: {
    de: "Dieses Passwort ist zu leicht zu erraten. Bitte ein anderes wählen.",
    en: "This password is too easy to guess. Please choose another one.",
  },
  rate_limited: {
    de: "Zu viele Versuche. Bitte in 15 Minuten noch einmal.",
    en: "Too many attempts. Please try again in 15 minutes.",
  },
  offline: { de: "Keine Verbindung. Bitte prüfe dein Internet.", en: "No connection. Please check your internet." },
  bad_request: { de: "Bitte prüfe deine Eingaben.", en: "Please check your details." },
};
const otherwise = {
  de: "Das hat nicht geklappt. Bitte später noch einmal.",
  en: "That did not work. Please try again later.",
};

export function registerErrorText(code: AccountErrorCode, language: PageLanguage): string {
  return (texts[code] ?? otherwise)[language];
}

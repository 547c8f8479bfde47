import { cutText, visibleText } from "./values";

export const maxEmailLength = 254;
export const maxNameLength = 24;
export const minPasswordLength = 10;
export const maxPasswordLength = 200;

/** The form in which an address is sent, stored and compared. */
export function normEmail(text: string): string {
  return text.trim().toLowerCase();
}

/**
 * Rejects characters that separate, name or comment addresses in a mail, because it could then reach somebody else as
 * well.
 */
export function isValidEmail(text: string): boolean {
  const email = normEmail(text);
  return email.length <= maxEmailLength && /^[^@]+@[^@]+\.[^@]+$/.test(email) && !/[\s\p{Cc},;<>()"\\]/u.test(email);
}

export function cleanAccountName(text: string): string {
  return cutText(visibleText(text).replace(/\s+/g, " ").trim(), maxNameLength).trimEnd();
}

export function isValidName(text: string): boolean {
  return cleanAccountName(text).length >= 2;
}

export function isValidPassword(password: string, email = ""): boolean {
  const fits = password.length >= minPasswordLength && password.length <= maxPasswordLength;
  return fits && (email === "" || normEmail(password) !== normEmail(email));
}

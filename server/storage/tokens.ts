import { createHash, randomBytes, randomInt } from "node:crypto";

/** Returns a random text that nobody can guess, and that needs no encoding in addresses, cookies and headers. */
export function newToken(bytes = 32): string {
  return randomBytes(bytes).toString("base64url");
}

/** Random code that people type or see. Nobody can tell from one what the next one will be. */
export const randomLetters = (letters: string, count: number): string =>
  Array.from({ length: count }, () => letters[randomInt(letters.length)]).join("");

/** The only form in which the database holds the service's own tokens. They are random, so a fast hash does. */
export function hashToken(token: string): Buffer {
  return createHash("sha256").update(token).digest();
}

/** Hash of a token as text, for tables in which it is compared and joined. */
export const hashText = (token: string): string => hashToken(token).toString("base64url");

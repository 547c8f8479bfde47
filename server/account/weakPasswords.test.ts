import { expect, it } from "vitest";
import { isWeakPassword } from "./weakPasswords";

it.each([
  "1234567890",
  "0987654321",
  "qwertzuiop",
  "QWERTYuiop12",
  "abcdefghij",
  "aaaaaaaaaa",
  "abcabcabcabc",
  "Passwort123!",
  "P4ssw0rd2024",
  "hallohallo",
  "Tarnwell2026",
  "iloveyou!!",
])("%s is weak", (password) => {
  expect(isWeakPassword(password)).toBe(true);
});

it.each(["zwölf Kurbeln", "kx7#Pq2!vT", "Jonas mag Berge", "ritzel-28-blau", "abendrot über Triest 123"])(
  "%s is not",
  (password) => {
    expect(isWeakPassword(password)).toBe(false);
  },
);

const rows = [
  "01234567890",
  "abcdefghijklmnopqrstuvwxyz",
  "qwertzuiopü",
  "qwertyuiop",
  "asdfghjklöä",
  "yxcvbnm",
  "zxcvbnm",
];
const runs = new Set(
  [...rows, ...rows.map((row) => row.split("").reverse().join(""))].flatMap((row) =>
    Array.from({ length: row.length - 2 }, (_, i) => row.slice(i, i + 3)),
  ),
);

/** Common passwords without digits, which people add to them or put in place of letters. */
const usual = [
  "password",
  "passwort",
  "passwrd",
  "passwrt",
  "psswrd",
  "psswrt",
  "kennwort",
  "geheim",
  "secret",
  "hallo",
  "hello",
  "welcome",
  "willkommen",
  "letmein",
  "iloveyou",
  "ichliebedich",
  "schatz",
  "sonnenschein",
  "sunshine",
  "princess",
  "dragon",
  "monkey",
  "football",
  "fussball",
  "baseball",
  "schalke",
  "bayern",
  "master",
  "admin",
  "administrator",
  "login",
  "test",
  "fahrrad",
  "radfahren",
  "bicycle",
  "cycling",
  "strava",
  "tarnwell",
];
const onlyUsual = new RegExp(`^(${usual.join("|")})+$`);

/** Whether this is among the first that anybody would try. */
export function isWeakPassword(password: string): boolean {
  const text = password.toLowerCase();
  return new Set(text).size < 5 || beyondRuns(text) < 5 || onlyUsual.test(text.replace(/\P{L}/gu, ""));
}

/** Counts the characters that don't just go on along the keyboard, the alphabet or the digits. */
function beyondRuns(text: string): number {
  let count = 0;
  for (let i = 0; i < text.length; i++) if (!runs.has(text.slice(i - 2, i + 1))) count++;
  return count;
}

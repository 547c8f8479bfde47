/** Pages of the site to which mails lead, each with one button. */
export const mailPages = {
  confirm: { de: "/bestaetigen", en: "/en/confirm" },
  reset: { de: "/passwort", en: "/en/password" },
} as const;

const files: readonly string[] = Object.values(mailPages).flatMap((page) => Object.values(page)).map((address) => `${address.slice(1)}.html`);

/** Their address holds a secret: nothing foreign may run beside it, frame the button or learn where a rider came from. */
const strict = {
  "Content-Security-Policy": "default-src 'none'; script-src 'self'; style-src 'self'; img-src 'self'; connect-src 'self'; "
    + "form-action 'none'; base-uri 'none'; frame-ancestors 'none'",
  "Referrer-Policy": "no-referrer",
};

export function pageHeaders(file: string): Readonly<Record<string, string>> {
  return files.includes(file) ? strict : {};
}

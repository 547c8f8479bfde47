/** Pages of the site to which mails lead, each with one button. */
export const mailPages = {
  confirm: { de: "/bestaetigen", en: "/en/confirm" },
  reset: { de: "/passwort", en: "/en/password" },
} as const;

const files: readonly string[] = Object.values(mailPages)
  .flatMap((page) => Object.values(page))
  .map((address) => `${address.slice(1)}.html`);

/**
 * Headers for a file of the site. The address of a page in `mailPages` holds a secret, so nobody learns where a rider
 * came from.
 */
export function pageHeaders(file: string): Readonly<Record<string, string>> {
  return files.includes(file) ? { "Referrer-Policy": "no-referrer" } : {};
}

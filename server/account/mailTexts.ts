import { mailPages } from "../site/mailPages";
import type { Language } from "./accounts";
import type { Purpose } from "./mailLinks";
import type { Mail } from "./mailer";

/**
 * Texts of all mails. They never contain the rider's name: anybody can write anything there and have it sent to others.
 */
const texts: Record<Purpose, Record<Language, { subject: string; text: (link: string) => string }>> = {
  confirm: {
    de: {
      subject: "Bitte bestätige deine E-Mail",
      text: (link) => `Hallo,

willkommen bei Tarnwell! Bitte bestätige noch, dass diese E-Mail dir gehört:

${link}

Der Link gilt 7 Tage. Du hast kein Konto angelegt? Dann kannst du diese Mail löschen.

Gute Fahrt
Tarnwell
`,
    },
    en: {
      subject: "Please confirm your email",
      text: (link) => `Hello,

Welcome to Tarnwell! Please confirm that this email is yours:

${link}

The link is valid for 7 days. You didn't create an account? Then you can delete this mail.

Have a good ride
Tarnwell
`,
    },
  },
  reset: {
    de: {
      subject: "Neues Passwort für Tarnwell",
      text: (link) => `Hallo,

hier kannst du ein neues Passwort wählen:

${link}

Der Link gilt eine Stunde. Du hast ihn nicht angefordert? Dann kannst du diese Mail löschen, dein Passwort bleibt, wie es ist.

Gute Fahrt
Tarnwell
`,
    },
    en: {
      subject: "New password for Tarnwell",
      text: (link) => `Hello,

You can choose a new password here:

${link}

The link is valid for one hour. You didn't ask for it? Then you can delete this mail, and your password stays as it is.

Have a good ride
Tarnwell
`,
    },
  },
};

/** The token stands behind the #, a part of addresses that browsers don't send. */
export function linkMail(
  purpose: Purpose,
  { email, language }: { email: string; language: Language },
  site: string,
  token: string,
): Mail {
  const { subject, text } = texts[purpose][language];
  return { to: email, subject, text: text(`${site}${mailPages[purpose][language]}#${token}`) };
}

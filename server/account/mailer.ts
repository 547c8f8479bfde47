import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";

export interface Mail {
  to: string;
  subject: string;
  text: string;
}

/** Resolves to false if the mail can't be sent. */
export type SendMail = (mail: Mail) => Promise<boolean>;

/** Mailer for services without a mail server: prints each mail and keeps it as a file that mail programs open. */
export function localMailer({
  folder,
  print,
  now,
}: {
  folder: string;
  print: (text: string) => void;
  now: () => number;
}): SendMail {
  let count = 0;
  return async ({ to, subject, text }) => {
    const date = new Date(now());
    const message = [
      "From: Tarnwell <tarnwell@localhost>",
      `To: ${to}`,
      `Subject: ${subject}`,
      `Date: ${date.toUTCString().replace("GMT", "+0000")}`,
      "MIME-Version: 1.0",
      "Content-Type: text/plain; charset=utf-8",
      "Content-Transfer-Encoding: 8bit",
      "",
      text,
    ].join("\n");
    const name = `${date.toISOString().replace(/[:.]/g, "-")}-${String(++count).padStart(4, "0")}.eml`;
    await mkdir(folder, { recursive: true });
    // Readable by its owner only, as it holds a link that opens an account.
    await writeFile(join(folder, name), message, { mode: 0o600 });
    print(`Mail to ${to}: ${subject}\n\n${text.replace(/^(?=.)/gm, "    ")}`);
    return true;
  };
}

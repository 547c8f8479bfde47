import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { SMTPServer } from "smtp-server";
import type { MailServer } from "../../server/account/mailServer";

export const mailPassword = "Kette & Öl";

/**
 * Starts a real mail server on this machine that keeps the mails it accepts. `refusal` may return the SMTP status with
 * which it rejects a mail.
 */
export async function startMailServer({
  port = 0,
  refusal = () => undefined,
}: { port?: number; refusal?: () => number | undefined } = {}) {
  const mails: { to: string; text: string }[] = [];
  const server = new SMTPServer({
    disabledCommands: ["STARTTLS"],
    allowInsecureAuth: true,
    onAuth: ({ username, password }, _, done) =>
      done(password === mailPassword ? null : new Error(`Not the password of ${username}`), { user: username }),
    onRcptTo({ address }, _, done) {
      const responseCode = refusal();
      done(responseCode ? Object.assign(new Error(`Nothing for ${address}`), { responseCode }) : null);
    },
    onData(stream, { envelope }, done) {
      void text(stream).then((sent) => {
        mails.push({ to: envelope.rcptTo.map(({ address }) => address).join(), text: decode(sent) });
        done();
      });
    },
  }).on("error", () => {});
  const listening = server.listen(port, "127.0.0.1");
  await once(listening, "listening");
  const settings: MailServer = {
    host: "127.0.0.1",
    port: (listening.address() as AddressInfo).port,
    secure: false,
    auth: { user: "tarnwell", pass: mailPassword },
    from: { name: "Tarnwell", address: "ride@tarnwell.test" },
  };
  return {
    settings,
    mails,
    close: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
      }),
  };
}

/** Decodes a quoted-printable mail, in which letters such as "ü" are written as bytes. */
function decode(sent: string): string {
  const bytes = sent
    .replaceAll("=\r\n", "")
    .replace(/=([\dA-F]{2})/g, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)));
  return Buffer.from(bytes, "latin1").toString().replaceAll("\r\n", "\n");
}

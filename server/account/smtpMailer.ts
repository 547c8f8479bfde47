import { setMaxListeners } from "node:events";
import { setTimeout as wait } from "node:timers/promises";
import type { Log } from "../http/log";
import type { Mail, SendMail } from "./mailer";
import type { MailServer } from "./mailServer";

interface Options extends MailServer {
  log: Log;
  /** After this time a mail counts as on its way. Programs give up a request after 15 s. */
  answerMs?: number;
  /** Milliseconds between two tries: a busy server is asked again after one minute, then after four more. */
  pausesMs?: readonly number[];
}

interface Fault {
  code: string;
  passes: boolean;
}

/** Hands mails to a mail server. Whoever sends one waits for the first try only, and not for a slow one. */
export function smtpMailer({ from, log, answerMs = 10_000, pausesMs = [60_000, 240_000], ...server }: Options): {
  send: SendMail;
  close: () => void;
} {
  // Loaded only where mails are sent, to save memory elsewhere. Loaded at once, because an update takes the packages
  // away for a moment, and Node never looks for a missing one again.
  const nodemailer = import("nodemailer");
  const ending = new AbortController();
  // Any number of mails may wait for a server that is away.
  setMaxListeners(0, ending.signal);
  const isHere = /^(localhost|127\.[\d.]+|::1)$/i.test(server.host);
  // Links and passwords leave this machine encrypted or not at all. A mail server on this machine rarely has a
  // certificate that others trust.
  const options = { ...server, ...(isHere ? { tls: { rejectUnauthorized: false } } : { requireTLS: true }) };

  async function faultOf({ to, subject, text }: Mail): Promise<Fault | undefined> {
    try {
      const { createTransport } = await nodemailer;
      // Keeps nodemailer's long timeouts. Some servers examine a mail for a minute before they accept it: given up and
      // sent again, it would arrive twice.
      await createTransport(options).sendMail({
        from,
        to: { name: "", address: to },
        subject,
        text,
        signal: ending.signal,
      });
      return undefined;
    } catch (fault) {
      return describeMailFault(fault as MailFault);
    }
  }

  async function send(mail: Mail, [pauseMs, ...pauses]: readonly (number | undefined)[]): Promise<boolean> {
    const fault = await faultOf(mail);
    if (!fault) return true;
    const isLater = fault.passes && pauseMs !== undefined;
    log(`A mail could not be sent${isLater ? " yet" : ""}: ${fault.code}`);
    if (isLater)
      void wait(pauseMs, undefined, { signal: ending.signal, ref: false }).then(
        () => send(mail, pauses),
        () => {},
      );
    return isLater;
  }

  return {
    send: (mail) => Promise.race([send(mail, pausesMs), wait(answerMs, true, { ref: false })]),
    close: () => ending.abort(),
  };
}

interface MailFault {
  code?: string;
  originalCode?: string;
  responseCode?: number;
}

/** Describes a fault by its codes alone, since messages quote the rider's address. */
function describeMailFault({ code = "", originalCode = "", responseCode }: MailFault): Fault {
  // Codes of a wrong certificate have an underscore, those of a lost connection don't.
  const isAway =
    ["ECONNECTION", "EDNS", "ETIMEDOUT"].includes(code) || (code === "ESOCKET" && !originalCode.includes("_"));
  return {
    code: [code, originalCode, responseCode].filter(Boolean).join(" "),
    passes: responseCode ? responseCode < 500 : isAway,
  };
}

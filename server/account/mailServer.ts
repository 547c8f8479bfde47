import { isValidEmail } from "../../src/account/client/inputRules";

/** The mail server that takes our mails to riders. */
export interface MailServer {
  host: string;
  /** Missing for the usual port. */
  port?: number;
  /** Encrypted from the first byte on. */
  secure: boolean;
  auth?: { user: string; pass: string };
  from: { name: string; address: string };
}

/**
 * Reads the mail server from the environment; undefined if none is set. Errors never quote the value, since it holds a
 * password.
 */
export function readMailServer({
  TARNWELL_SMTP: server,
  TARNWELL_SMTP_FROM: from = "",
}: Readonly<Record<string, string | undefined>>): MailServer | undefined {
  if (!server?.trim()) return undefined;
  const found = readAddress(server.trim());
  if (!found)
    throw new Error(
      "TARNWELL_SMTP has to look like smtps://user:password@mail.example, with %40 for an @ in the name or password, %25 for a %, and so on.",
    );
  const [, name, address] = /^(?:"?([^"<>]*?)"? *<)?([^<>]+)>?$/.exec(from.trim()) ?? [];
  if (!address || !isValidEmail(address))
    throw new Error("TARNWELL_SMTP_FROM has to be the address that mails come from, such as ride@mail.example.");
  return { ...found, from: { name: name || "Tarnwell", address } };
}

function readAddress(text: string): Omit<MailServer, "from"> | undefined {
  if (!/^smtps?:\/\//i.test(text) || !URL.canParse(text)) return undefined;
  const { protocol, hostname, port, username, password, pathname, search, hash } = new URL(text);
  const isWhole =
    /^([\w.-]+|\[[\da-f:.]+\])$/i.test(hostname) &&
    !/[^/]/.test(pathname + search + hash) &&
    (username === "") === (password === "");
  if (!isWhole) return undefined;
  try {
    return {
      host: hostname.replace(/[[\]]/g, ""),
      ...(port && { port: Number(port) }),
      secure: protocol === "smtps:",
      ...(username && { auth: { user: decodeURIComponent(username), pass: decodeURIComponent(password) } }),
    };
  } catch {
    return undefined;
  }
}

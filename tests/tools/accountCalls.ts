import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { clientHeader, servicePath, type ClientKind } from "../../src/account/client/protocol";
import type { SessionReply } from "../../src/account/client/sessionReply";
import { sleep } from "../../src/core/sleep";

export interface AccountCall {
  body?: unknown;
  /** An access token. */
  token?: string;
  client?: ClientKind;
  cookie?: string;
  /** What a proxy would say of the caller's address. */
  forwardedFor?: string;
}

export type CallAccount = ReturnType<typeof accountCalls>;

/** Plain requests to the account service of an address, without the program's own client and its second attempts. */
export function accountCalls(url: string) {
  return async (
    method: string,
    path: string,
    { body, token, client = "windows", cookie, forwardedFor }: AccountCall = {},
  ) => {
    const reply = await fetch(url + servicePath + path, {
      method,
      headers: {
        ...(body !== undefined && { "Content-Type": "application/json" }),
        ...(token && { Authorization: `Bearer ${token}` }),
        ...(client !== "web" && { [clientHeader]: client }),
        ...(cookie && { Cookie: cookie }),
        ...(forwardedFor && { "X-Forwarded-For": forwardedFor }),
      },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    const text = await reply.text();
    return {
      status: reply.status,
      data: text ? (JSON.parse(text) as unknown) : undefined,
      cookies: reply.headers.getSetCookie(),
    };
  };
}

export const goodPassword = "zwölf Kurbeln";

/** A new account, and the session of an app in it. */
export async function newRider(call: CallAccount, email: string): Promise<Required<SessionReply>> {
  const { status, data } = await call("POST", "/register", { body: { email, password: goodPassword, name: "Ada" } });
  if (status !== 201) throw new Error(`No account for ${email}: ${status} ${JSON.stringify(data)}`);
  return data as Required<SessionReply>;
}

/** Longest wait for a mail. */
const patienceMs = 120_000;

/** The newest mail to an address, and the link in it. Waits until there are more than `after` of them. */
export async function newestMail(
  folder: string,
  email: string,
  { after = 0 } = {},
): Promise<{ text: string; link: URL }> {
  for (const endsAt = Date.now() + patienceMs; Date.now() < endsAt; await sleep(20)) {
    const files: string[] = await readdir(folder).catch(() => []);
    const mails = await Promise.all(files.sort().map((file) => readFile(join(folder, file), "utf8")));
    const own = mails.filter((mail) => mail.includes(`\nTo: ${email}\n`));
    const link = /^http\S+$/m.exec(own.at(-1) ?? "")?.[0];
    if (link && own.length > after) return { text: own[own.length - 1], link: new URL(link) };
  }
  throw new Error(`No mail to ${email} has come.`);
}

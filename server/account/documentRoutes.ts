import { documentKeys, paths, revisionHeader } from "../../src/account/client/protocol";
import { isPlainObject, membersOf } from "../../src/account/client/values";
import type { Call, CallHead, Reply, Route } from "../http/route";
import type { Account } from "./accounts";
import { refused } from "./input";
import type { AccountService, Rider } from "./service";

/** Largest document in bytes. A rider's progress holds years of rides, each with up to 1 KB. */
const sizeLimit = 8 * 1024 * 1024;
/**
 * Bytes that an account without a confirmed address may store in a document for each month of its age, the current one
 * included. Nobody rides a thousand times in a month, and whoever fills the disk with made-up accounts doesn't get far.
 */
const monthlySize = 1024 * 1024;
const monthMs = 30 * 24 * 3_600_000;

function sizeLimitOf({ verified, createdAt }: Account, now: number): number {
  const months = Math.max(0, Math.floor((now - createdAt) / monthMs));
  return verified ? sizeLimit : Math.min(sizeLimit, (months + 1) * monthlySize);
}

const isKey = (key: string) => (documentKeys as readonly string[]).includes(key);

/**
 * Documents that a rider's devices keep in sync. Their values are stored as text, and sent without being parsed again.
 */
export function documentRoutes({ database, now, riderRoute }: AccountService): readonly Route[] {
  const read = database.prepare<{ rev: number; value: string }>(
    "SELECT rev, value FROM documents WHERE account = ? AND key = ?",
  );
  const readRev = database.prepare<{ rev: number }>("SELECT rev FROM documents WHERE account = ? AND key = ?");
  const write = database.prepare(`INSERT INTO documents (account, key, rev, value) VALUES (?, ?, ?, ?)
    ON CONFLICT (account, key) DO UPDATE SET rev = excluded.rev, value = excluded.value`);

  async function get({ params: { key } }: Call, { account }: Rider): Promise<Reply> {
    const stored = read.get(account.id, key);
    return stored ? { status: 200, json: `{"rev":${stored.rev},"value":${stored.value}}` } : refused("not_found");
  }

  /** Returns undefined if `baseRev` is the newest revision, otherwise a reply with the newest document. */
  function conflict(account: string, key: string, baseRev: unknown): Reply | undefined {
    const { rev } = readRev.get(account, key) ?? { rev: 0 };
    return rev === baseRev
      ? undefined
      : { status: 409, json: `{"error":"conflict","rev":${rev},"value":${read.get(account, key)?.value ?? "null"}}` };
  }

  /** Refuses an outdated change before its body is sent, which may be years of rides. */
  function refusePut({ params: { key }, headers }: CallHead, { account }: Rider): Reply | undefined {
    if (!isKey(key)) return refused("not_found");
    const baseRev = headers[revisionHeader.toLowerCase()];
    return baseRev === undefined ? undefined : conflict(account.id, key, Number(baseRev));
  }

  async function put({ params: { key }, body }: Call, { account }: Rider): Promise<Reply> {
    const { baseRev, value } = membersOf(body);
    if (!Number.isSafeInteger(baseRev) || !isPlainObject(value)) return refused("bad_request");
    return database.transaction(() => {
      const outdated = conflict(account.id, key, baseRev);
      if (outdated) return outdated;
      const rev = Number(baseRev) + 1;
      write.run(account.id, key, rev, JSON.stringify(value));
      return { status: 200, body: { rev } };
    });
  }

  // Reads of one document wait for each other, and so do changes, since handling 7 MB holds up everybody else. But
  // settings don't wait for years of rides that another device sends on a slow line.
  return [
    riderRoute({ method: "GET", path: `${paths.data}/:key`, inTurn: true, handle: get }),
    riderRoute({
      method: "PUT",
      path: `${paths.data}/:key`,
      inTurn: true,
      refuse: refusePut,
      handle: put,
      bodyLimit: (account) => (account ? sizeLimitOf(account, now()) : 0),
    }),
  ];
}

import { documentKeys, paths, revisionHeader } from "../../src/account/client/protocol";
import { isPlainObject, membersOf } from "../../src/account/client/values";
import type { Call, CallHead, Reply, Route } from "../http/route";
import type { Account } from "./accounts";
import { refused } from "./input";
import type { AccountService, Rider } from "./service";

/** Riders keep years of rides in their progress, each with up to 1 KB. */
const sizeLimit = 8 * 1024 * 1024;
/** For each month of an account whose address isn't confirmed: nobody rides a thousand times in a month, and whoever fills the disk with made-up accounts doesn't get far. */
const monthlySize = 1024 * 1024;
const monthMs = 30 * 24 * 3_600_000;

function sizeLimitOf({ verified, createdAt }: Account, now: number): number {
  const months = Math.max(0, Math.floor((now - createdAt) / monthMs));
  return verified ? sizeLimit : Math.min(sizeLimit, (months + 1) * monthlySize);
}

const isKey = (key: string) => (documentKeys as readonly string[]).includes(key);

/** What a rider's devices keep alike. Values stay the text that they were written as. */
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

  /** Undefined when a change that is based on this revision is based on the newest one. */
  function conflict(account: string, key: string, baseRev: unknown): Reply | undefined {
    const { rev } = readRev.get(account, key) ?? { rev: 0 };
    return rev === baseRev
      ? undefined
      : { status: 409, json: `{"error":"conflict","rev":${rev},"value":${read.get(account, key)?.value ?? "null"}}` };
  }

  /** Spares the service years of rides that come too late. */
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

  // Reading 7 MB holds up everybody else. But settings don't wait for years of rides that another device sends on a slow line.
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

import type { Database } from "../storage/database";
import { hashToken, newToken } from "../storage/tokens";

export type Purpose = "confirm" | "reset";

const validMs: Record<Purpose, number> = { confirm: 7 * 24 * 3_600_000, reset: 3_600_000 };

/** The tokens behind the links in mails. */
export function openMailLinks(database: Database) {
  const add = database.prepare("INSERT INTO mailLinks (hash, account, purpose, endsAt) VALUES (?, ?, ?, ?)");
  const read = database.prepare<{ account: string }>(
    "SELECT account FROM mailLinks WHERE hash = ? AND purpose = ? AND endsAt > ?",
  );
  const drop = database.prepare("DELETE FROM mailLinks WHERE account = ? AND purpose = ?");
  return {
    add(account: string, purpose: Purpose, now: number): string {
      const token = newToken();
      add.run(hashToken(token), account, purpose, now + validMs[purpose]);
      return token;
    },
    /** The account that a token was sent to. */
    find: (token: string, purpose: Purpose, now: number): string | undefined =>
      read.get(hashToken(token), purpose, now)?.account,
    /** Ends all links of an account with this purpose, once one has been used or none is wanted any more. */
    drop(account: string, purpose: Purpose): void {
      drop.run(account, purpose);
    },
  };
}

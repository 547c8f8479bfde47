import type { ClientKind } from "../../src/account/client/protocol";
import type { Database } from "../storage/database";
import { hashToken, newToken } from "../storage/tokens";

const accessMs = 15 * 60_000;
export const sessionMs = 90 * 24 * 3_600_000;
/** How many refresh tokens stay valid that a device hasn't shown yet. No device misses more replies in a row. */
const successorLimit = 10;

/** One signed-in device. */
export interface Session {
  id: string;
  account: string;
  client: ClientKind;
}

export interface Tokens {
  access: string;
  accessEndsAt: number;
  refresh: string;
}

/**
 * A refresh token is "session.secret", so that even one that was replaced long ago names its session. Functions that
 * write several rows have to be called in a transaction.
 */
export function openSessions(database: Database) {
  const add = database.prepare("INSERT INTO sessions (id, account, client, usedAt) VALUES (?, ?, ?, ?)");
  const read = database.prepare<Session & { usedAt: number }>(
    "SELECT id, account, client, usedAt FROM sessions WHERE id = ?",
  );
  // `max`, since a clock that is behind for a moment would make the session look unused.
  const use = database.prepare("UPDATE sessions SET usedAt = max(usedAt, ?) WHERE id = ?");
  const useAccount = database.prepare("UPDATE accounts SET activeAt = ? WHERE id = ?");
  const end = database.prepare("DELETE FROM sessions WHERE id = ?");
  const endAll = database.prepare("DELETE FROM sessions WHERE account = ? AND id <> ?");
  const addRefresh = database.prepare("INSERT INTO refreshTokens (hash, session) VALUES (?, ?)");
  const readRefresh = database.prepare<{ shown: number }>(
    "SELECT shown FROM refreshTokens WHERE hash = ? AND session = ?",
  );
  const markShown = database.prepare("UPDATE refreshTokens SET shown = 1 WHERE hash = ?");
  const dropOthers = database.prepare("DELETE FROM refreshTokens WHERE session = ? AND hash <> ?");
  const dropSurplus = database.prepare(`DELETE FROM refreshTokens WHERE rowid IN
    (SELECT rowid FROM refreshTokens WHERE session = ? AND shown = 0 ORDER BY rowid DESC LIMIT -1 OFFSET ${successorLimit})`);
  const addAccess = database.prepare("INSERT INTO accessTokens (hash, session, endsAt) VALUES (?, ?, ?)");
  const dropAccess = database.prepare("DELETE FROM accessTokens WHERE endsAt <= ?");
  const readAccess =
    database.prepare<Session>(`SELECT sessions.id, account, client FROM accessTokens JOIN sessions ON sessions.id = session
    WHERE hash = ? AND endsAt > ?`);

  /** Fresh tokens for a session. Older ones stay valid, except refresh tokens beyond `successorLimit`. */
  function renew(session: Session, now: number): Tokens {
    const tokens = { access: newToken(), accessEndsAt: now + accessMs, refresh: `${session.id}.${newToken()}` };
    use.run(now, session.id);
    useAccount.run(now, session.account);
    addRefresh.run(hashToken(tokens.refresh), session.id);
    dropSurplus.run(session.id);
    dropAccess.run(now);
    addAccess.run(hashToken(tokens.access), session.id, tokens.accessEndsAt);
    return tokens;
  }

  return {
    renew,

    open(account: string, client: ClientKind, now: number): Tokens {
      const session = { id: newToken(16), account, client };
      add.run(session.id, account, client, now);
      return renew(session, now);
    },

    /**
     * Exchanges a refresh token for new tokens. It stays valid until one of its successors is shown: the reply may get
     * lost, and then the device shows it again. An older one must be a copy in other hands, and ends the session. A
     * session that is too old is kept, since the clock may be wrong.
     */
    refresh(token: string, now: number): { session: Session; tokens: Tokens } | "too old" | undefined {
      const session = read.get(sessionOf(token));
      if (!session) return undefined;
      const hash = hashToken(token);
      const known = readRefresh.get(hash, session.id);
      if (!known) {
        end.run(session.id);
        return undefined;
      }
      if (session.usedAt < now - sessionMs) return "too old";
      if (!known.shown) {
        dropOthers.run(session.id, hash);
        markShown.run(hash);
      }
      return { session, tokens: renew(session, now) };
    },

    /** Returns the session of an access token, as long as that is valid. */
    find: (access: string, now: number): Session | undefined => readAccess.get(hashToken(access), now),

    end(id: string): void {
      end.run(id);
    },
    endByRefreshToken(token: string): void {
      end.run(sessionOf(token));
    },
    endAll(account: string, except = ""): void {
      endAll.run(account, except);
    },
  };
}

const sessionOf = (refreshToken: string) => refreshToken.split(".", 1)[0];

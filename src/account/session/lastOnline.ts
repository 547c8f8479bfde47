import type { TextStore } from "../../core/storage";
import { parseAccountUser, type AccountUser } from "../client/accountUser";
import { membersOf } from "../client/values";

/** Who was signed in last on this device, and when the service confirmed it. */
export interface LastOnline {
  me: AccountUser;
  /** ms since 1970 */
  onlineAt: number;
}

const key = "tarnwell.konto.zuletzt.v1";

export function readLastOnline(store: Pick<TextStore, "get">): LastOnline | null {
  try {
    const { me: user, onlineAt } = membersOf(JSON.parse(store.get(key) ?? "null"));
    const me = parseAccountUser(user);
    return me && typeof onlineAt === "number" && Number.isFinite(onlineAt) && onlineAt > 0 ? { me, onlineAt } : null;
  } catch {
    return null;
  }
}

export function writeLastOnline(store: Pick<TextStore, "set">, last: LastOnline | null): void {
  store.set(key, last && JSON.stringify(last));
}

import { parseJson } from "../../core/json";
import type { TextStore } from "../../core/storage";
import { parseAccountUser, type AccountUser } from "./accountUser";
import { membersOf } from "./values";

/** Who was signed in last on this device, and when the service confirmed it. */
export interface LastOnline {
  me: AccountUser;
  /** ms since 1970 */
  onlineAt: number;
}

const key = "tarnwell.konto.zuletzt.v1";

export function readLastOnline(store: Pick<TextStore, "get">): LastOnline | null {
  const { me: user, onlineAt } = membersOf(parseJson(store.get(key)));
  const me = parseAccountUser(user);
  return me && typeof onlineAt === "number" && Number.isFinite(onlineAt) && onlineAt > 0 ? { me, onlineAt } : null;
}

export function writeLastOnline(store: Pick<TextStore, "set">, last: LastOnline | null): void {
  store.set(key, last && JSON.stringify(last));
}

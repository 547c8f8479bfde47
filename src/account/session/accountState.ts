import type { RefreshOutcome } from "../client/accountClient";
import type { AccountUser } from "../client/accountUser";
import type { LastOnline } from "../client/lastOnline";

export interface AccountState {
  /** `checking` while the program starts, `signin` without a usable session, `in` when signed in. */
  phase: "checking" | "signin" | "in";
  /** Never null while signed in. */
  me: AccountUser | null;
  /** Why the rider has to sign in. */
  reason: SignInReason;
  /** Signed in, but the service didn't confirm it. What needs the service waits. */
  offline: boolean;
  /** The session ended while signed in. Everything stays usable offline until the rider signs in again. */
  expired: boolean;
}

/**
 * `expired`: the service refused the stored session. `offline`: no connection, and the last sign-in is too long ago.
 */
export type SignInReason = "none" | "expired" | "offline";

export interface Entry {
  kind: "online" | "offline";
  me: AccountUser;
  /** When the service last confirmed the session, ms since 1970. */
  onlineAt: number;
}

export type SessionDecision = Entry | { kind: "signin"; reason: SignInReason };

/** How the program opens after the first refresh. */
export function sessionDecision(
  outcome: RefreshOutcome,
  me: AccountUser | null,
  last: LastOnline | null,
  now: number,
): SessionDecision {
  if (outcome === "ok" && me) return { kind: "online", me, onlineAt: now };
  if (outcome === "ok" || outcome === "auth") return { kind: "signin", reason: last ? "expired" : "none" };
  if (last && withinOfflineWindow(last.onlineAt, now)) return { kind: "offline", ...last };
  return { kind: "signin", reason: last ? "offline" : "none" };
}

/**
 * Whether the service confirmed the session within the last seven days. A clock that was set back by up to five minutes
 * is forgiven.
 */
function withinOfflineWindow(onlineAt: number, now: number): boolean {
  const passedMs = now - onlineAt;
  return passedMs >= -5 * 60_000 && passedMs <= 7 * 24 * 3_600_000;
}

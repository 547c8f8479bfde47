import { parseAccountUser, parseTime, type AccountUser } from "./accountUser";
import { isToken } from "./protocol";
import { membersOf } from "./values";

/** What the service answers to a sign-in, a registration, a refresh and a new password. */
export interface SessionReply {
  me: AccountUser;
  accessToken: string;
  /** ms since 1970 */
  expiresAt: number;
  /** Only for apps: on the web it travels in a cookie. */
  refreshToken?: string;
}

export function parseSessionReply(value: unknown, now: number): SessionReply | null {
  const { me: user, accessToken, expiresAt, refreshToken } = membersOf(value);
  const me = parseAccountUser(user);
  if (!me || !isToken(accessToken)) return null;
  return { me, accessToken, expiresAt: parseExpiry(expiresAt, now), ...(isToken(refreshToken) && { refreshToken }) };
}

function parseExpiry(value: unknown, now: number): number {
  const time = parseTime(value);
  if (time === 0) return now + 15 * 60_000;
  // Some services send seconds: in ms, such a small number would lie before 2002.
  return typeof value === "number" && time < 1e12 ? time * 1000 : time;
}

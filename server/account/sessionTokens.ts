import type { IncomingHttpHeaders } from "node:http";
import { clientHeader, isToken, servicePath, type ClientKind } from "../../src/account/client/protocol";
import type { SessionReply } from "../../src/account/client/sessionReply";
import { membersOf } from "../../src/account/client/values";
import type { Call, Reply } from "../http/route";
import { userOf, type Account, type Installation } from "./accounts";
import { sessionMs, type Tokens } from "./sessions";

const cookieName = "tarnwell";
/** Whether a page comes from this machine without TLS. Safari keeps no secure cookie for such a page. */
const isLocalPage = ({ origin = "" }: IncomingHttpHeaders): boolean =>
  /^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin);

const cookieFor = (headers: IncomingHttpHeaders, token: string, seconds: number) => ({
  "Set-Cookie": `${cookieName}=${token}; Max-Age=${seconds}; HttpOnly; ${isLocalPage(headers) ? "" : "Secure; "}SameSite=Strict; Path=${servicePath}`,
});

export const withoutCookie = (headers: IncomingHttpHeaders) => cookieFor(headers, "", 0);

export function clientOf(headers: IncomingHttpHeaders): ClientKind {
  const name = headers[clientHeader.toLowerCase()];
  return name === "android" || name === "windows" ? name : "web";
}

/** Apps send their refresh token in the body, browsers in a cookie that no script can read. */
export function refreshTokenOf({ headers, body }: Pick<Call, "headers" | "body">): string | undefined {
  const cookie = new RegExp(`(?:^|; *)${cookieName}=([^;]*)`).exec(headers.cookie ?? "")?.[1];
  const token = clientOf(headers) === "web" ? cookie : membersOf(body).refreshToken;
  return isToken(token) ? token : undefined;
}

/** Replies with a device's new tokens. Apps get the refresh token in the body, browsers in a cookie. */
export function sessionReply(
  status: number,
  account: Account,
  installation: Installation,
  client: ClientKind,
  tokens: Tokens,
  headers: IncomingHttpHeaders,
): Reply {
  const body: SessionReply = {
    me: userOf(account, installation),
    accessToken: tokens.access,
    expiresAt: tokens.accessEndsAt,
  };
  if (client !== "web") return { status, body: { ...body, refreshToken: tokens.refresh } };
  return { status, body, headers: cookieFor(headers, tokens.refresh, sessionMs / 1000) };
}

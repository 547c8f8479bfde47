import type { IncomingHttpHeaders } from "node:http";
import { clientHeader, isToken, type ClientKind } from "../../src/account/client/protocol";
import type { SessionReply } from "../../src/account/client/sessionReply";
import { membersOf } from "../../src/account/client/values";
import type { Call, Reply } from "../http/route";
import { userOf, type Account, type Installation } from "./accounts";
import { sessionMs, type Tokens } from "./sessions";

const cookieName = "tarnwell";
const cookieRules = "HttpOnly; Secure; SameSite=Strict; Path=/konto/v1";

export const withoutCookie = { "Set-Cookie": `${cookieName}=; Max-Age=0; ${cookieRules}` };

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

/** Hands a device its tokens in the way in which it will show them. */
export function sessionReply(status: number, account: Account, installation: Installation, client: ClientKind, tokens: Tokens): Reply {
  const body: SessionReply = { me: userOf(account, installation), accessToken: tokens.access, expiresAt: tokens.accessEndsAt };
  if (client !== "web") return { status, body: { ...body, refreshToken: tokens.refresh } };
  return { status, body, headers: { "Set-Cookie": `${cookieName}=${tokens.refresh}; Max-Age=${sessionMs / 1000}; ${cookieRules}` } };
}

import { cleanAccountName, isValidName, isValidPassword } from "../../src/account/client/inputRules";
import { paths, servicePath } from "../../src/account/client/protocol";
import { isPlainObject, membersOf } from "../../src/account/client/values";
import { unavailable, type Call, type Reply, type Route } from "../http/route";
import { emailOf, refused, textsOf } from "./input";
import { fitsPassword, hashPassword } from "./passwords";
import type { AccountService } from "./service";
import { clientOf, refreshTokenOf, sessionReply, withoutCookie } from "./sessionTokens";
import { isWeakPassword } from "./weakPasswords";

/** The ways into an account and out of it. */
export function signInRoutes(service: AccountService): readonly Route[] {
  const { accounts, database, isClockTrusted, later, limits, mailLink, now, riderOf, sessions, withPassword } = service;

  async function login({ body, headers, remoteAddress }: Call): Promise<Reply> {
    const { email: typed = "", password = "" } = textsOf(body, "email", "password") ?? {};
    const email = emailOf(typed);
    if (!email || !password) return refused("bad_request");
    const takeBack = limits.tryPassword(email, remoteAddress);
    if (!takeBack) return refused("rate_limited");
    const account = accounts.byEmail(email);
    if (!(await fitsPassword(password, account?.password)) || !account) return refused("bad_credentials");
    const client = clientOf(headers);
    const tokens = database.transaction(() => {
      // The password may have been changed in the meantime, to keep somebody out.
      const still = accounts.byId(account.id)?.password === account.password;
      return still ? sessions.open(account.id, client, now()) : undefined;
    });
    if (!tokens) return refused("bad_credentials");
    takeBack();
    return sessionReply(200, account, service, client, tokens, headers);
  }

  async function register({ body, headers, remoteAddress }: Call): Promise<Reply> {
    const { email: typed = "", password = "", name = "" } = textsOf(body, "email", "password", "name") ?? {};
    const { lang: language = "de" } = membersOf(body);
    const email = emailOf(typed);
    if (!email || !isValidName(name) || !isValidPassword(password, email)) return refused("bad_request");
    if (language !== "de" && language !== "en") return refused("bad_request");
    if (isWeakPassword(password)) return refused("weak_password");
    if (!limits.register(remoteAddress)) return refused("rate_limited");
    if (accounts.byEmail(email)) return refused("email_taken");
    const hash = await hashPassword(password);
    const client = clientOf(headers);
    const made = database.transaction(() => {
      const account = accounts.add({ email, name: cleanAccountName(name), password: hash, language }, now());
      return account && { account, tokens: sessions.open(account.id, client, now()) };
    });
    if (!made) return refused("email_taken");
    later(() => mailLink(made.account, "confirm"));
    return sessionReply(201, made.account, service, client, made.tokens, headers);
  }

  /** Any refusal signs the rider out, unless it says that the fault is ours. */
  async function refresh(call: Call): Promise<Reply> {
    const token = refreshTokenOf(call);
    const renewed = token ? database.transaction(() => sessions.refresh(token, now())) : undefined;
    // With a wrong clock, a session may only seem too old. Then the program keeps its token, and asks again later.
    if (renewed === "too old") return isClockTrusted() ? refused("unauthorized") : unavailable;
    const account = renewed && accounts.byId(renewed.session.account);
    return account
      ? sessionReply(200, account, service, renewed.session.client, renewed.tokens, call.headers)
      : refused("unauthorized");
  }

  async function logout(call: Call): Promise<Reply> {
    // Other pages can make a browser send its cookie, but not together with JSON.
    if (!isPlainObject(call.body) || !["string", "undefined"].includes(typeof call.body.refreshToken))
      return refused("bad_request");
    const token = refreshTokenOf(call);
    if (token) sessions.endByRefreshToken(token);
    const rider = riderOf(call.headers);
    if (rider) sessions.end(rider.session.id);
    return { status: 204, headers: clientOf(call.headers) === "web" ? withoutCookie(call.headers) : {} };
  }

  return [
    { method: "POST", path: servicePath + paths.login, handle: withPassword(login) },
    { method: "POST", path: servicePath + paths.register, handle: withPassword(register) },
    { method: "POST", path: servicePath + paths.refresh, handle: refresh },
    { method: "POST", path: servicePath + paths.logout, handle: logout },
  ];
}

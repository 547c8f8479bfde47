import { cleanAccountName, isValidName, isValidPassword } from "../../src/account/client/inputRules";
import { paths } from "../../src/account/client/protocol";
import { Limit } from "../http/limit";
import type { Call, Reply, Route } from "../http/route";
import { userOf } from "./accounts";
import { refused, textsOf } from "./input";
import { fitsPassword, hashPassword } from "./passwords";
import type { AccountService, Rider } from "./service";
import { sessionReply, withoutCookie } from "./sessionTokens";
import { isWeakPassword } from "./weakPasswords";

/** What riders see and change of their own account. */
export function profileRoutes(service: AccountService): readonly Route[] {
  const { accounts, database, later, limits, mailLinks, now, riderOf, riderRoute, sessions, steadyNow, withPassword } =
    service;

  async function rename({ body }: Call, { account }: Rider): Promise<Reply> {
    const { name = "" } = textsOf(body, "name") ?? {};
    if (!isValidName(name)) return refused("bad_request");
    const clean = cleanAccountName(name);
    accounts.rename(account.id, clean);
    return { status: 200, body: userOf({ ...account, name: clean }, service) };
  }

  /** Checks the rider's password once more. Returns undefined if it is right, otherwise the reply. */
  async function refuseWrong(
    password: string,
    { account }: Rider,
    { remoteAddress }: Call,
  ): Promise<Reply | undefined> {
    const takeBack = limits.tryPassword(account.email, remoteAddress);
    if (!takeBack) return refused("rate_limited");
    if (!(await fitsPassword(password, account.password))) return refused("bad_credentials");
    takeBack();
    return undefined;
  }

  /** Whether the session and the password are still valid, after all the time that checking passwords takes. */
  const isUnchanged = ({ account }: Rider, { headers }: Call) =>
    riderOf(headers)?.account.password === account.password;

  /** `Authorization` headers of devices that have just deleted their account. */
  const removed = new Limit(1, steadyNow);

  async function remove(call: Call, rider: Rider): Promise<Reply> {
    const given = textsOf(call.body, "password");
    if (!given) return refused("bad_request");
    const wrong = await refuseWrong(given.password, rider, call);
    if (wrong) return wrong;
    if (!isUnchanged(rider, call)) return refused("unauthorized");
    accounts.remove(rider.account.id);
    removed.take(call.headers.authorization ?? "");
    later(async () => database.emptyLog());
    return { status: 204, headers: rider.session.client === "web" ? withoutCookie(call.headers) : {} };
  }

  async function changePassword(call: Call, rider: Rider): Promise<Reply> {
    const { account, session } = rider;
    const given = textsOf(call.body, "oldPassword", "newPassword");
    if (!given || !isValidPassword(given.newPassword, account.email)) return refused("bad_request");
    if (isWeakPassword(given.newPassword)) return refused("weak_password");
    const wrong = await refuseWrong(given.oldPassword, rider, call);
    if (wrong) return wrong;
    const hash = await hashPassword(given.newPassword);
    const tokens = database.transaction(() => {
      if (!isUnchanged(rider, call)) return undefined;
      accounts.setPassword(account.id, hash);
      mailLinks.drop(account.id, "reset");
      // This device stays signed in, also when it never gets the reply.
      sessions.endAll(account.id, session.id);
      return sessions.renew(session, now());
    });
    return tokens ? sessionReply(200, account, service, session.client, tokens, call.headers) : refused("unauthorized");
  }

  const removal = riderRoute({ method: "DELETE", path: paths.me, inTurn: true, handle: withPassword(remove) });
  return [
    riderRoute({
      method: "GET",
      path: paths.me,
      handle: async (_, { account }) => ({ status: 200, body: userOf(account, service) }),
    }),
    riderRoute({ method: "PATCH", path: paths.me, handle: rename }),
    // Over a slow line, the first answer may have come too late: whoever asks again hears that it's done.
    {
      ...removal,
      refuse: (head) => (removed.has(head.headers.authorization ?? "") ? { status: 204 } : removal.refuse?.(head)),
    },
    riderRoute({ method: "POST", path: paths.password, handle: withPassword(changePassword) }),
  ];
}

import { isValidPassword } from "../../src/account/client/inputRules";
import { paths, servicePath } from "../../src/account/client/protocol";
import { unavailable, type Call, type Reply, type Route } from "../http/route";
import { emailOf, refused, textsOf } from "./input";
import { hashPassword } from "./passwords";
import type { AccountService, Rider } from "./service";
import { isWeakPassword } from "./weakPasswords";

/** Mails with links, and what the buttons behind these links do. */
export function mailRoutes(service: AccountService): readonly Route[] {
  const {
    accounts,
    database,
    later,
    limits,
    mailLink,
    mailLinks,
    now,
    riderRoute,
    sendsMails,
    sessions,
    withPassword,
  } = service;

  async function sendConfirmation({ remoteAddress }: Call, { account }: Rider): Promise<Reply> {
    if (!limits.mail(account.email, remoteAddress)) return refused("rate_limited");
    return (await mailLink(account, "confirm")) ? { status: 204 } : unavailable;
  }

  async function forgotPassword({ body, remoteAddress }: Call): Promise<Reply> {
    const email = emailOf(textsOf(body, "email")?.email ?? "");
    if (!email) return refused("bad_request");
    if (!limits.mail(email, remoteAddress)) return refused("rate_limited");
    // Neither the reply nor its time tells whether there is such an account.
    later(async () => {
      const account = accounts.byEmail(email);
      if (account) await mailLink(account, "reset");
    });
    return sendsMails ? { status: 204 } : { status: 200, body: { mails: false } };
  }

  async function confirm({ body }: Call): Promise<Reply> {
    const { token = "" } = textsOf(body, "token") ?? {};
    const confirmed = database.transaction(() => {
      const account = mailLinks.find(token, "confirm", now());
      if (account === undefined) return false;
      mailLinks.drop(account, "confirm");
      accounts.verify(account);
      return true;
    });
    return confirmed ? { status: 204 } : refused("not_found");
  }

  async function resetPassword({ body }: Call): Promise<Reply> {
    const { token = "", password = "" } = textsOf(body, "token", "password") ?? {};
    const account = accounts.byId(mailLinks.find(token, "reset", now()) ?? "");
    if (!account) return refused("not_found");
    if (!isValidPassword(password, account.email)) return refused("bad_request");
    if (isWeakPassword(password)) return refused("weak_password");
    const hash = await hashPassword(password);
    const changed = database.transaction(() => {
      // A second press of the button may have used the link meanwhile.
      if (mailLinks.find(token, "reset", now()) === undefined) return false;
      mailLinks.drop(account.id, "reset");
      accounts.setPassword(account.id, hash);
      // The link has just proved that the address is the rider's.
      accounts.verify(account.id);
      sessions.endAll(account.id);
      return true;
    });
    return changed ? { status: 204 } : refused("not_found");
  }

  return [
    riderRoute({ method: "POST", path: paths.verifySend, handle: sendConfirmation }),
    { method: "POST", path: servicePath + paths.passwordForgot, handle: forgotPassword },
    { method: "POST", path: `${servicePath}/verify/confirm`, handle: confirm },
    { method: "POST", path: `${servicePath}/password/reset`, handle: withPassword(resetPassword) },
  ];
}

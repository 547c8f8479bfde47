import type { IncomingHttpHeaders } from "node:http";
import { isToken, servicePath } from "../../src/account/client/protocol";
import { unavailable, type Call, type CallHead, type Reply, type Route } from "../http/route";
import type { Database } from "../storage/database";
import { openAccounts, type Account, type Installation } from "./accounts";
import { refused } from "./input";
import { openLimits, type LimitSizes } from "./limits";
import type { SendMail } from "./mailer";
import { openMailLinks, type Purpose } from "./mailLinks";
import { linkMail } from "./mailTexts";
import { openSessions, type Session } from "./sessions";

export interface AccountOptions extends Installation {
  database: Database;
  now: () => number;
  /** Milliseconds since some fixed moment, whatever happens to the machine's clock. */
  steadyNow: () => number;
  isClockTrusted: () => boolean;
  sendMail: SendMail;
  /** Where riders reach the site, without a slash at its end. */
  siteAddress: () => string;
  limits: LimitSizes;
  /** Runs what the caller must not wait for. */
  later: (work: () => Promise<unknown>) => void;
}

/** Who sends a request. */
export interface Rider {
  account: Account;
  session: Session;
}

export interface RiderRoute extends Pick<Route, "method" | "path"> {
  /** Largest body of a request, in bytes. */
  bodyLimit?: (account: Account | undefined) => number;
  /** Each account's calls of the same method and address are answered one after the other. */
  inTurn?: boolean;
  /** Called before the body is read. If it returns a reply, that is sent at once. */
  refuse?: (head: CallHead, rider: Rider) => Reply | undefined;
  handle: (call: Call, rider: Rider) => Promise<Reply>;
}

export type AccountService = ReturnType<typeof openAccountService>;

/** Everything that the account routes share. */
export function openAccountService({ limits: sizes, ...options }: AccountOptions) {
  const { database, now, steadyNow, sendMail, siteAddress } = options;
  const limits = openLimits(sizes, steadyNow);
  const accounts = openAccounts(database);
  const sessions = openSessions(database);
  const mailLinks = openMailLinks(database);

  function riderOf({ authorization = "" }: IncomingHttpHeaders): Rider | undefined {
    const token = /^Bearer +(\S+)$/i.exec(authorization)?.[1];
    const session = isToken(token) ? sessions.find(token, now()) : undefined;
    const account = session && accounts.byId(session.account);
    return account && { account, session };
  }

  /** A route for those who are signed in. Nobody else gets as far as sending a body. */
  function riderRoute({ method, path, bodyLimit, inTurn = false, refuse, handle }: RiderRoute): Route {
    return {
      method,
      path: servicePath + path,
      bodyLimit: bodyLimit && ((headers) => bodyLimit(riderOf(headers)?.account)),
      turn({ params, headers }) {
        const rider = inTurn ? riderOf(headers) : undefined;
        return rider && [rider.account.id, method, ...Object.values(params)].join(" ");
      },
      refuse(head) {
        const rider = riderOf(head.headers);
        return rider ? refuse?.(head, rider) : refused("unauthorized");
      },
      async handle(call) {
        // Asked again, because a long body gives time to sign out.
        const rider = riderOf(call.headers);
        return rider ? handle(call, rider) : refused("unauthorized");
      },
    };
  }

  /**
   * Wraps a handler that works on passwords, which takes a third of a second each. Requests that would wait too long
   * are refused at once.
   */
  function withPassword<Rest extends unknown[]>(handle: (call: Call, ...rest: Rest) => Promise<Reply>) {
    return async (call: Call, ...rest: Rest): Promise<Reply> => {
      const leave = limits.enterPassword(call.remoteAddress);
      return leave ? handle(call, ...rest).finally(leave) : unavailable;
    };
  }

  /** Sends a mail with a link. Resolves to false if that isn't possible. */
  function mailLink(account: Account, purpose: Purpose): Promise<boolean> {
    return sendMail(linkMail(purpose, account, siteAddress(), mailLinks.add(account.id, purpose, now())));
  }

  return { ...options, accounts, sessions, mailLinks, limits, riderOf, riderRoute, withPassword, mailLink };
}

import type { IncomingMessage, ServerResponse } from "node:http";
import { join } from "node:path";
import type { Duplex } from "node:stream";
import { openAccountClearing } from "./account/clearing";
import { usualLimits, type LimitSizes } from "./account/limits";
import { localMailer } from "./account/mailer";
import type { MailServer } from "./account/mailServer";
import { accountRoutes } from "./account/routes";
import { smtpMailer } from "./account/smtpMailer";
import { clearHourly, watchClock } from "./clearing";
import { openGroupService } from "./groups/service";
import { acceptSockets } from "./http/acceptSockets";
import { remoteAddress } from "./http/address";
import { answerCalls } from "./http/answerCalls";
import { describeFault, type Log } from "./http/log";
import { appLinkRoutes, appLinksPath } from "./site/appLinks";
import { statusRoutes } from "./status/routes";
import { openDatabase, whenFree } from "./storage/database";
import { diskSpace } from "./storage/diskSpace";
import { openSeal } from "./storage/seal";
import type { ExchangeStrava } from "./strava/exchange";
import { limitExchange } from "./strava/limitExchange";
import { stravaLinkRoutes } from "./strava/routes";

/** `handle` and `upgrade` return false for an address that isn't the service's, and leave the request alone. */
export interface Service {
  handle(request: IncomingMessage, response: ServerResponse): boolean;
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean;
  /** Ends the sockets, lets running calls finish and closes the database. */
  close(): Promise<void>;
}

export interface ServiceOptions {
  dataFolder: string;
  /**
   * Where riders reach the site, without a slash at its end: for links in mails, and to recognise the site's own pages.
   */
  siteAddress: () => string;
  /** Without one, mails are only printed and kept as files. */
  mailServer?: MailServer;
  /** Where mails are kept without a mail server: "mails" in the data folder unless given. */
  mailFolder?: string;
  /** E-mail addresses of those who may see the service's figures. */
  administrators?: readonly string[];
  /** Missing without the program's own id and secret at Strava. */
  exchangeStrava?: ExchangeStrava;
  /** SHA-256 fingerprints of the certificates with which our Android app is signed. */
  androidCertificates?: readonly string[];
  limits?: LimitSizes;
  /** How many proxies stand in front of the service and tell it where requests come from. */
  proxies?: number;
  now?: () => number;
  /** Milliseconds since some fixed moment, whatever happens to the machine's clock. */
  steadyNow?: () => number;
  /** Takes the service's faults. */
  log?: Log;
  /** Without a mail server, shows each mail to whoever runs the service. */
  print?: (text: string) => void;
}

/** How long mails on their way may take while the service ends. */
const mailPatienceMs = 3000;

const isOurs = (url = "") => /^\/(konto|api|strava)\//.test(url) || url === appLinksPath;

export function openService({
  dataFolder,
  siteAddress,
  mailServer,
  mailFolder,
  administrators = [],
  androidCertificates = [],
  exchangeStrava,
  ...options
}: ServiceOptions): Service {
  const {
    limits = usualLimits,
    now = Date.now,
    steadyNow = () => performance.now(),
    log = console.error,
    print = console.log,
    proxies = 0,
  } = options;
  const running = new Set<Promise<unknown>>();
  const run = (work: Promise<unknown>) => {
    const ended = work.finally(() => running.delete(ended));
    running.add(ended);
  };
  const later = (work: () => Promise<unknown>) =>
    run(
      new Promise((resolve) => {
        setImmediate(resolve);
      })
        .then(work)
        .catch((fault: unknown) => log(`Work after a reply failed: ${describeFault(fault)}`)),
    );

  const database = openDatabase(join(dataFolder, "tarnwell.db"));
  const smtp = mailServer && smtpMailer({ ...mailServer, log });
  const sendMail = smtp?.send ?? localMailer({ folder: mailFolder ?? join(dataFolder, "mails"), print, now });
  // In a transaction, since two that start together would make two keys.
  const seal = whenFree(() => database.transaction(() => openSeal(join(dataFolder, "tarnwell.key"))));
  const addressOf = (request: IncomingMessage) => remoteAddress(request, proxies);
  const exchange = exchangeStrava && limitExchange(exchangeStrava, steadyNow);
  const isClockTrusted = watchClock({ now, steadyNow });
  const groups = openGroupService({ database, now, steadyNow, log, addressOf });
  const endClearing = clearHourly({
    database,
    now,
    isClockTrusted,
    log,
    clear: [groups.clear, openAccountClearing(database)],
  });
  const accounts = accountRoutes({
    database,
    now,
    steadyNow,
    isClockTrusted,
    sendMail,
    sendsMails: smtp !== undefined,
    siteAddress,
    administrators,
    limits,
    later,
    dataFolder,
    seal,
    exchangeStrava: exchange,
    rides: groups.counts,
  });
  const answer = answerCalls(
    [
      ...statusRoutes(database, () => diskSpace(dataFolder)),
      ...appLinkRoutes(androidCertificates),
      ...accounts,
      ...stravaLinkRoutes({ exchange, steadyNow }),
      ...groups.routes,
    ],
    log,
    addressOf,
  );
  const sockets = acceptSockets([groups.socketRoute], log, siteAddress);
  return {
    handle(request, response) {
      if (!isOurs(request.url)) return false;
      run(answer(request, response));
      return true;
    },
    upgrade(request, socket, head) {
      if (!isOurs(request.url)) return false;
      sockets.upgrade(request, socket, head);
      return true;
    },
    async close() {
      endClearing();
      sockets.close();
      groups.close();
      const hurry = setTimeout(() => smtp?.close(), mailPatienceMs);
      // A call may leave work behind.
      while (running.size > 0) await Promise.all(running);
      clearTimeout(hurry);
      smtp?.close();
      database.close();
    },
  };
}

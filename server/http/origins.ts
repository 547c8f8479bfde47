import type { IncomingHttpHeaders, OutgoingHttpHeaders } from "node:http";
import { clientHeader, revisionHeader } from "../../src/account/client/protocol";
import type { Reply } from "./route";

/** The pages of the desktop program and of the Android app come from addresses of their own. */
const appOrigins = ["app://tarnwell", "https://localhost"];

/** Lets an app's page read the reply. Cookies stay out: apps carry their tokens themselves. */
export function originHeaders(origin: string | undefined): OutgoingHttpHeaders {
  const known = origin !== undefined && appOrigins.includes(origin);
  return { Vary: "Origin", ...(known && { "Access-Control-Allow-Origin": origin }) };
}

/**
 * Answers a browser's preflight request, which comes before a request from another origin. Undefined for origins that
 * aren't ours.
 */
export function preflightReply(origin: string | undefined): Reply | undefined {
  if (origin === undefined || !appOrigins.includes(origin)) return undefined;
  return {
    status: 204,
    headers: {
      "Access-Control-Allow-Methods": "GET, POST, PUT, PATCH, DELETE",
      "Access-Control-Allow-Headers": `Authorization, Content-Type, ${clientHeader}, ${revisionHeader}`,
      "Access-Control-Max-Age": "7200",
    },
  };
}

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).host : undefined);

/**
 * Whether a WebSocket is opened by one of our pages, or by a client without a page, which names none. Browsers let any
 * page open a socket to any service that its visitor can reach, and only say which page it is. A proxy may have changed
 * the host that was asked for, so the site's own address counts too.
 */
export function isOurPage({ origin, host }: IncomingHttpHeaders, siteAddress: string): boolean {
  if (origin === undefined || appOrigins.includes(origin)) return true;
  const page = hostOf(origin);
  return page !== undefined && (page === host || page === hostOf(siteAddress));
}

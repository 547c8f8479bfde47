/** Path of the account service. On the web, it is on the page's own origin. */
export const servicePath = "/konto/v1";

/** Paths of the requests, below `servicePath`. A document's key follows `data` after a slash. */
export const paths = {
  login: "/login",
  register: "/register",
  refresh: "/refresh",
  logout: "/logout",
  me: "/me",
  verifySend: "/verify/send",
  password: "/password",
  passwordForgot: "/password/forgot",
  data: "/data",
  strava: "/strava",
  stravaAccess: "/strava/access",
  adminStats: "/admin/stats",
} as const;

export type ClientKind = "web" | "android" | "windows";

/** Request header that names the client. Only apps send it. */
export const clientHeader = "X-Tarnwell-Client";
/**
 * Request header with the revision that a sent document is based on, so that the service can refuse an outdated one
 * before all of it has arrived.
 */
export const revisionHeader = "X-Tarnwell-Revision";

/** Documents that the service keeps alike on all devices of a rider. */
export const documentKeys = ["progress", "settings", "rider"] as const;
export type DocumentKey = (typeof documentKeys)[number];

/** The service's answer to GET, and to a PUT that was based on an older revision. */
export interface StoredDocument {
  /** Revision, from 1 up: one more with each write. */
  rev: number;
  value: unknown;
}

export function isToken(value: unknown): value is string {
  return typeof value === "string" && /^[\w.~+/=-]{8,2048}$/.test(value);
}

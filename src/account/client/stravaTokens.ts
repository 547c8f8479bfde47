import { cutText, visibleText } from "./values";

/** Tokens with which a rider's devices upload to Strava. */
export interface StravaTokens {
  accessToken: string;
  refreshToken: string;
  /** Seconds since 1970, as Strava counts. */
  expiresAt: number;
}

export function isStravaToken(value: unknown): value is string {
  return typeof value === "string" && /^[\w.-]{8,512}$/.test(value);
}

/** Name of a Strava athlete as it is shown and kept; empty when there is none. */
export function athleteName(value: unknown): string {
  return typeof value === "string" ? cutText(visibleText(value).trim(), 40) : "";
}

import { athleteName, isStravaToken, type StravaTokens } from "../../src/account/client/stravaTokens";
import { membersOf } from "../../src/account/client/values";
import { stravaAddress } from "../../src/core/stravaAddress";

/** What Strava trades for tokens: the code with which a rider comes back from its page, later the refresh token. */
export type StravaGrant = { code: string } | { refreshToken: string };

export interface StravaLink {
  tokens: StravaTokens;
  /** Empty unless a code was traded. */
  athlete: string;
}

/** `refused`: the rider has to link anew. `failed`: later it may work. */
export type ExchangeStrava = (grant: StravaGrant) => Promise<StravaLink | "refused" | "failed">;

const patienceMs = 10_000;

/** Asks for tokens in the name of the program that Strava knows by this id. */
export function stravaExchange({
  id,
  secret,
  address = stravaAddress,
}: {
  id: string;
  secret: string;
  address?: string;
}): ExchangeStrava {
  return async (grant) => {
    const fields: Record<string, string> =
      "code" in grant
        ? { grant_type: "authorization_code", code: grant.code }
        : { grant_type: "refresh_token", refresh_token: grant.refreshToken };
    try {
      const reply = await fetch(`${address}/oauth/token`, {
        method: "POST",
        body: new URLSearchParams({ client_id: id, client_secret: secret, ...fields }),
        signal: AbortSignal.timeout(patienceMs),
      });
      const body: unknown = await reply.json();
      if (reply.ok) return linkOf(body) ?? "failed";
      return [400, 401, 403].includes(reply.status) && !blamesProgram(body) ? "refused" : "failed";
    } catch {
      return "failed";
    }
  };
}

function linkOf(body: unknown): StravaLink | undefined {
  const { access_token: accessToken, refresh_token: refreshToken, expires_at: expiresAt, athlete } = membersOf(body);
  if (!isStravaToken(accessToken) || !isStravaToken(refreshToken) || !Number.isSafeInteger(expiresAt)) return undefined;
  const { firstname, lastname } = membersOf(athlete);
  return {
    tokens: { accessToken, refreshToken, expiresAt: Number(expiresAt) },
    athlete: athleteName([firstname, lastname].filter((name) => typeof name === "string").join(" ")),
  };
}

/**
 * Whether Strava refuses the program, and not the rider. A wrong id or secret is our own fault, and no reason to take
 * riders' links away.
 */
function blamesProgram(body: unknown): boolean {
  const { errors } = membersOf(body);
  return Array.isArray(errors) && errors.some((error) => membersOf(error).resource === "Application");
}

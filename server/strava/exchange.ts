import { membersOf } from "../../src/account/client/values";

export interface StravaTokens {
  accessToken: string;
  refreshToken: string;
  /** Seconds since 1970, as Strava counts. */
  expiresAt: number;
}

/** `refused`: the rider has to link anew. `failed`: later it may work. */
export type RefreshStrava = (refreshToken: string) => Promise<StravaTokens | "refused" | "failed">;

const patienceMs = 10_000;

export function isStravaToken(value: unknown): value is string {
  return typeof value === "string" && /^[\w.-]{8,512}$/.test(value);
}

/** Trades refresh tokens for fresh access tokens, in the name of the program that Strava knows by this id. */
export function stravaExchange({ id, secret, address = "https://www.strava.com" }: { id: string; secret: string; address?: string }): RefreshStrava {
  return async (refreshToken) => {
    try {
      const reply = await fetch(`${address}/oauth/token`, {
        method: "POST",
        body: new URLSearchParams({ client_id: id, client_secret: secret, grant_type: "refresh_token", refresh_token: refreshToken }),
        signal: AbortSignal.timeout(patienceMs),
      });
      const body: unknown = await reply.json();
      if (reply.ok) return tokensOf(body) ?? "failed";
      return [400, 401, 403].includes(reply.status) && !blamesProgram(body) ? "refused" : "failed";
    } catch {
      return "failed";
    }
  };
}

function tokensOf(body: unknown): StravaTokens | undefined {
  const { access_token: accessToken, refresh_token: refreshToken, expires_at: expiresAt } = membersOf(body);
  const complete = isStravaToken(accessToken) && isStravaToken(refreshToken) && Number.isSafeInteger(expiresAt);
  return complete ? { accessToken, refreshToken, expiresAt: Number(expiresAt) } : undefined;
}

/** A wrong id or secret is our own fault, and no reason to take riders' links away. */
function blamesProgram(body: unknown): boolean {
  const { errors } = membersOf(body);
  return Array.isArray(errors) && errors.some((error) => membersOf(error).resource === "Application");
}

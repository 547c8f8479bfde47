import { textsOf } from "../account/input";
import { networkOf } from "../http/limit";
import { badRequest, notFound, type Call, type Reply, type Route } from "../http/route";
import { openClaims } from "./claims";
import type { ExchangeFor } from "./limitExchange";

/**
 * Addresses to which riders return from Strava, by the first letter of the state: browser, Android app, desktop
 * program.
 */
const waysBack: Readonly<Record<string, string>> = { w: "/app/#", a: "tarnwell://strava?", d: "tarnwell://strava?" };

/**
 * The way back from Strava's page, on which a rider has allowed uploads or hasn't. Without `exchange` nobody can link.
 */
export function stravaLinkRoutes({
  exchange,
  steadyNow,
}: {
  exchange?: ExchangeFor;
  steadyNow: () => number;
}): readonly Route[] {
  const claims = openClaims(steadyNow);

  /** The key with which the rider's device can fetch the tokens, or why there are none. */
  async function outcome({ query, remoteAddress }: Call, proof: string): Promise<{ key: string } | { error: string }> {
    if (!exchange) return { error: "config" };
    const [error, code, scope] = ["error", "code", "scope"].map((name) => query.get(name));
    if (error !== null) return { error: error === "access_denied" ? "denied" : "exchange" };
    if (!scope?.split(/[ ,]/).includes("activity:write")) return { error: "scope" };
    const link = code ? await exchange({ code }, networkOf(remoteAddress)) : "refused";
    return typeof link === "string" ? { error: "exchange" } : { key: claims.keep(link, proof) };
  }

  async function comeBack(call: Call): Promise<Reply> {
    const state = call.query.get("state") ?? "";
    const [, letter, proof] = /^([wad])\.([\w-]{43})$/.exec(state) ?? [];
    if (!proof) return badRequest;
    const answer = new URLSearchParams({ strava: "1", state, ...(await outcome(call, proof)) });
    return { status: 302, headers: { Location: `${waysBack[letter]}${answer}` } };
  }

  async function claim({ body }: Call): Promise<Reply> {
    const texts = textsOf(body, "key", "verifier");
    if (!texts) return badRequest;
    const link = claims.take(texts.key, texts.verifier);
    if (!link) return notFound;
    const { accessToken, refreshToken, expiresAt } = link.tokens;
    return {
      status: 200,
      body: { access_token: accessToken, refresh_token: refreshToken, expires_at: expiresAt, athlete: link.athlete },
    };
  }

  return [
    {
      method: "GET",
      path: "/strava/status",
      handle: async () => ({ status: 200, body: { ok: exchange !== undefined } }),
    },
    { method: "GET", path: "/strava/callback", handle: comeBack },
    { method: "POST", path: "/strava/claim", handle: claim },
  ];
}

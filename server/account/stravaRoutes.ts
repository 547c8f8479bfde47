import { paths } from "../../src/account/client/protocol";
import { athleteName, isStravaToken, type StravaTokens } from "../../src/account/client/stravaTokens";
import { membersOf } from "../../src/account/client/values";
import { unavailable, type Call, type Reply, type Route } from "../http/route";
import type { Seal } from "../storage/seal";
import type { ExchangeFor } from "../strava/limitExchange";
import { refused, textsOf } from "./input";
import type { AccountService, Rider } from "./service";

const freshMs = 10 * 60_000;

interface Link {
  athlete: string;
  tokens: ArrayBuffer;
}

/**
 * Keeps the tokens with which a rider's devices upload to Strava. Without `exchange` there are no new ones once they
 * have run out.
 */
export function stravaRoutes(
  { database, now, riderRoute }: AccountService,
  seal: Seal,
  exchange?: ExchangeFor,
): readonly Route[] {
  const read = database.prepare<Link>("SELECT athlete, tokens FROM stravaLinks WHERE account = ?");
  const write = database.prepare("INSERT OR REPLACE INTO stravaLinks (account, athlete, tokens) VALUES (?, ?, ?)");
  const replace = database.prepare("UPDATE stravaLinks SET tokens = ? WHERE account = ? AND tokens = ?");
  const remove = database.prepare("DELETE FROM stravaLinks WHERE account = ?");
  const running = new Map<string, Promise<Reply>>();

  const status = (athlete?: string): Reply => ({
    status: 200,
    body: { linked: athlete !== undefined, athlete: athlete ?? "" },
  });

  async function link({ body }: Call, { account }: Rider): Promise<Reply> {
    const { accessToken, refreshToken, expiresAt } = membersOf(body);
    const texts = textsOf(body, "athlete", "scope");
    const valid =
      isStravaToken(accessToken) && isStravaToken(refreshToken) && Number.isFinite(expiresAt) && Number(expiresAt) > 0;
    if (!valid || !texts?.scope.includes("activity:write")) return refused("bad_request");
    const athlete = athleteName(texts.athlete);
    const tokens: StravaTokens = { accessToken, refreshToken, expiresAt: Math.floor(Number(expiresAt)) };
    write.run(account.id, athlete, seal.close(JSON.stringify(tokens), account.id));
    return status(athlete);
  }

  async function access(account: string): Promise<Reply> {
    const stored = read.get(account);
    if (!stored) return refused("not_found");
    const sealed = new Uint8Array(stored.tokens);
    const text = seal.open(sealed, account);
    if (text === undefined) return refused("not_found");
    const tokens = JSON.parse(text) as StravaTokens;
    if (tokens.expiresAt * 1000 - now() >= freshMs) return accessReply(tokens);
    const link = (await exchange?.({ refreshToken: tokens.refreshToken }, account)) ?? "failed";
    if (link === "failed") return unavailable;
    if (link === "refused") return refused("conflict");
    const fresh = link.tokens;
    // Changes nothing if the rider has unlinked or linked anew in the meantime.
    const kept = replace.run(seal.close(JSON.stringify(fresh), account), account, sealed).changes > 0;
    return kept ? accessReply(fresh) : access(account);
  }

  return [
    riderRoute({
      method: "GET",
      path: paths.strava,
      handle: async (_, { account }) => status(read.get(account.id)?.athlete),
    }),
    riderRoute({ method: "PUT", path: paths.strava, handle: link }),
    riderRoute({
      method: "DELETE",
      path: paths.strava,
      handle: async (_, { account }) => (remove.run(account.id).changes > 0 ? { status: 204 } : refused("not_found")),
    }),
    riderRoute({
      method: "POST",
      path: paths.stravaAccess,
      // Strava takes each refresh token once: all devices that ask now share one exchange.
      handle(_, { account: { id } }) {
        const reply = running.get(id) ?? access(id).finally(() => running.delete(id));
        running.set(id, reply);
        return reply;
      },
    }),
  ];
}

function accessReply({ accessToken, expiresAt }: StravaTokens): Reply {
  return { status: 200, body: { accessToken, expiresAt } };
}

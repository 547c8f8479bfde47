import { Limit } from "../http/limit";
import type { ExchangeStrava, StravaGrant } from "./exchange";

const mostFailed = 20;

/** Like `ExchangeStrava`, on behalf of an account or a network. */
export type ExchangeFor = (grant: StravaGrant, asker: string) => ReturnType<ExchangeStrava>;

/**
 * Stops asking Strava for accounts and networks that come with made-up codes. Strava sees only our program asking, and
 * may lock out all its riders.
 */
export function limitExchange(exchange: ExchangeStrava, steadyNow: () => number): ExchangeFor {
  const failed = new Limit(mostFailed, steadyNow);
  return async (grant, asker) => {
    // Counted before the answer, or many at once would slip through.
    if (!failed.take(asker)) return "failed";
    const link = await exchange(grant);
    if (typeof link !== "string") failed.giveBack(asker);
    return link;
  };
}

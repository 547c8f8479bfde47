import { Limit } from "../http/limit";
import type { ExchangeStrava, StravaGrant } from "./exchange";

const mostRefused = 20;

/** The same in the name of an account or a network. */
export type ExchangeFor = (grant: StravaGrant, asker: string) => ReturnType<ExchangeStrava>;

/** Asks no more for whoever comes with made-up codes: Strava sees only our program asking, and may lock out all its riders. */
export function limitExchange(exchange: ExchangeStrava, steadyNow: () => number): ExchangeFor {
  const refused = new Limit(mostRefused, steadyNow);
  return async (grant, asker) => {
    // Counted before the answer, or many at once would slip through.
    if (!refused.take(asker)) return "failed";
    const link = await exchange(grant);
    if (link !== "refused") refused.giveBack(asker);
    return link;
  };
}

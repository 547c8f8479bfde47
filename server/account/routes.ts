import type { RideCounts } from "../../src/account/client/adminStats";
import type { Route } from "../http/route";
import type { Seal } from "../storage/seal";
import type { ExchangeFor } from "../strava/limitExchange";
import { adminRoutes } from "./adminRoutes";
import { documentRoutes } from "./documentRoutes";
import { mailRoutes } from "./mailRoutes";
import { profileRoutes } from "./profileRoutes";
import { openAccountService, type AccountOptions } from "./service";
import { signInRoutes } from "./signInRoutes";
import { stravaRoutes } from "./stravaRoutes";

export interface AccountRouteOptions extends AccountOptions {
  dataFolder: string;
  seal: Seal;
  /** Missing without the program's own id and secret at Strava. */
  exchangeStrava?: ExchangeFor;
  rides: () => Promise<RideCounts | null>;
}

/** Accounts and their documents, below `/konto/v1/`. */
export function accountRoutes(options: AccountRouteOptions): readonly Route[] {
  const service = openAccountService(options);
  return [
    ...signInRoutes(service),
    ...profileRoutes(service),
    ...mailRoutes(service),
    ...documentRoutes(service),
    ...stravaRoutes(service, options.seal, options.exchangeStrava),
    ...adminRoutes(service, options),
  ];
}

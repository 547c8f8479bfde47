import { isNative } from "../../core/platform";
import { AccountClient } from "../client/accountClient";
import type { ClientKind } from "../client/protocol";
import { accountBaseUrl } from "../client/serviceAddress";
import { vaultFor } from "./vaults";

export function accountPlatform(): ClientKind {
  if (isNative()) return "android";
  return globalThis.location?.protocol === "app:" ? "windows" : "web";
}

/**
 * Longest wait for another tab to finish: a phone may have put it to sleep. One that is awake needs less, as a request
 * ends after 15 s.
 */
const longestTurnMs = 20_000;

/** Runs `change` while no other tab changes the session: each refresh replaces the refresh token. */
export async function withRefreshLock<T>(change: () => Promise<T>): Promise<T> {
  let running: Promise<T> | undefined;
  try {
    return await navigator.locks.request(
      "tarnwell-konto-erneuern",
      { signal: AbortSignal.timeout(longestTurnMs) },
      () => (running = change()),
    );
  } catch {
    // No locks here, the browser keeps this page from using them, or the turn never comes.
    return running ?? change();
  }
}

function createAccountClient(client: ClientKind): AccountClient {
  return new AccountClient({
    base: accountBaseUrl(client, import.meta.env.VITE_ACCOUNT_SERVICE),
    client,
    fetch: (url, init) => fetch(url, init),
    vault: vaultFor(client),
    lock: withRefreshLock,
  });
}

export const accountClient = createAccountClient(accountPlatform());

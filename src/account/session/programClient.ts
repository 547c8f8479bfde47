import { isNative } from "../../core/platform";
import { AccountClient } from "../client/accountClient";
import type { ClientKind } from "../client/protocol";
import { accountBaseUrl } from "../client/serviceAddress";
import { vaultFor } from "./vaults";

export function accountPlatform(): ClientKind {
  if (isNative()) return "android";
  return globalThis.location?.protocol === "app:" ? "windows" : "web";
}

/** One tab at a time shows the refresh token, which changes each time. */
export async function withRefreshLock<T>(refresh: () => Promise<T>): Promise<T> {
  let running: Promise<T> | undefined;
  try {
    return await navigator.locks.request("tarnwell-konto-erneuern", () => running = refresh());
  } catch {
    // No locks here, or the browser keeps this page from using them.
    return running ?? refresh();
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

import type { DesktopVault } from "../../core/desktopBridges";
import { settleWithin } from "../../core/settleWithin";
import { storageGet, storageSet } from "../../core/storage";
import { noVault, type AccountVault } from "../client/accountClient";
import type { ClientKind } from "../client/protocol";

const androidKey = "tarnwell.konto.sitzung.v1";

const androidStore: DesktopVault = {
  load: async () => storageGet(androidKey),
  save: async (token) => storageSet(androidKey, token),
  clear: async () => storageSet(androidKey, null),
};

export function vaultFor(client: ClientKind): AccountVault {
  if (client === "web") return noVault;
  return heldVault(client === "android" ? androidStore : (globalThis as { tarnwellVault?: DesktopVault }).tarnwellVault);
}

/** The system's key store may ask its user something first. */
const patienceMs = 5000;
/** Right after a slow laptop's start, everything waits for the disk. Whoever didn't wait would have to sign in again. */
const loadingMs = 30_000;

/** Also holds the token in memory: where nothing can be stored, the session lasts as long as the page. */
export function heldVault(lasting?: DesktopVault): AccountVault {
  let held: string | null = null;
  const ask = async (question: (vault: DesktopVault) => Promise<unknown>, limitMs = patienceMs) => lasting && settleWithin(question(lasting).catch(() => null), limitMs);
  return {
    async load() {
      const stored = held ?? await ask((vault) => vault.load(), loadingMs);
      return typeof stored === "string" && stored.length <= 4096 ? stored : null;
    },
    async save(token) {
      held = token;
      await ask((vault) => vault.save(token));
    },
    async clear() {
      held = null;
      await ask((vault) => vault.clear());
    },
  };
}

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
  return heldVault(
    client === "android" ? androidStore : (globalThis as { tarnwellVault?: DesktopVault }).tarnwellVault,
  );
}

/** Longest wait for saving or deleting the token: the system's key store may ask its user something first. */
const patienceMs = 5000;
/** Longest wait for the stored token: right after a slow laptop's start, everything waits for the disk. */
const loadingMs = 30_000;

async function storedToken(vault: DesktopVault): Promise<string | null> {
  const stored = await vault.load().catch(() => null);
  return typeof stored === "string" && stored.length <= 4096 ? stored : null;
}

/** Also holds the token in memory: where nothing can be stored, the session lasts as long as the page. */
export function heldVault(lasting?: DesktopVault): AccountVault {
  let held: string | null = null;
  const tell = async (order: (vault: DesktopVault) => Promise<unknown>) =>
    lasting &&
    settleWithin(
      order(lasting).catch(() => null),
      patienceMs,
    );
  return {
    load: async () => held ?? (lasting ? settleWithin(storedToken(lasting), loadingMs) : null),
    async save(token) {
      held = token;
      await tell((vault) => vault.save(token));
    },
    async clear() {
      held = null;
      await tell((vault) => vault.clear());
    },
  };
}

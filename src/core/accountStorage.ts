import type { Unsubscribe } from "./emitter";
import { settleWithin } from "./settleWithin";
import { pageStore, type TextStore } from "./storage";

/** Storage keys from before there were accounts. The first account on this device takes over their data. */
export const preAccountKeys: readonly string[] = [
  "quenmark.settings.v1",
  "tarnwell.progress",
  "quenmark.training.curve.v2",
  "quenmark.training.hr.v1",
  "tarnwell.groups.v1",
  "tarnwell.events.reg.v1",
  "quenmark.games.scores.v1",
  "quenmark.games.diff.v1",
  "tarnwell.strava.v1",
  "tarnwell.strava.jobs.v1",
  "tarnwell.strava.auth.v1",
];

const currentKey = "tarnwell.konto.raum.v1";
const ownerKey = "tarnwell.konto.altbestand.v1";
const prefixOf = (accountId: string) => `konto:${accountId}:`;
const isAccountId = (text: string | null) => text !== null && /^[A-Za-z0-9_-]{1,64}$/.test(text);

/** Gives each account its own part of the browser's storage, by a prefix on every key. */
export class AccountStorage {
  readonly #store: TextStore;
  #currentId: string | null | undefined;

  constructor(store: TextStore) {
    this.#store = store;
  }

  currentId(): string | null {
    if (this.#currentId === undefined) {
      const stored = this.#store.get(currentKey);
      this.#currentId = isAccountId(stored) ? stored : null;
    }
    return this.#currentId;
  }

  scopedKey(key: string, accountId = this.currentId()): string {
    return accountId === null ? key : prefixOf(accountId) + key;
  }

  /**
   * Makes this the current account. If `changed` is true, the page must reload so that every store reads the new
   * account's keys.
   */
  adopt(accountId: string): { changed: boolean; migrated: boolean } {
    const before = this.currentId();
    const isFirst = before === null && this.#store.get(ownerKey) === null;
    // Copying failed, as with a full storage: the rider goes on with the old data, and the next sign-in tries again.
    if (isFirst && !this.#takeOver(accountId)) return { changed: false, migrated: false };
    if (before !== accountId) this.#store.set(currentKey, accountId);
    this.#currentId = accountId;
    return { changed: before !== null && before !== accountId, migrated: isFirst };
  }

  /** Name of the account's ride database. */
  dbName(accountId = this.currentId()): string {
    return accountId === null || this.#store.get(ownerKey) === accountId ? "quenmark" : `quenmark.${accountId}`;
  }

  wipe(accountId: string): void {
    // This key goes first, because its removal tells the other tabs that the account is deleted.
    if (this.#store.get(currentKey) === accountId) this.#store.set(currentKey, null);
    for (const key of this.#store.keys()) if (key.startsWith(prefixOf(accountId))) this.#store.set(key, null);
    this.#currentId = undefined;
  }

  /**
   * Moves the data from before accounts to this account's keys. Originals are deleted only once every copy has been
   * read back, since a full storage drops writes silently. Returns false when that failed.
   */
  #takeOver(accountId: string): boolean {
    const old = preAccountKeys.filter((key) => this.#store.get(key) !== null);
    const copies = old
      .map((key) => ({ key: this.scopedKey(key, accountId), text: this.#store.get(key) }))
      .filter(({ key }) => this.#store.get(key) === null);
    for (const { key, text } of copies) this.#store.set(key, text);
    this.#store.set(ownerKey, accountId);
    const isSafe =
      this.#store.get(ownerKey) === accountId && copies.every(({ key, text }) => this.#store.get(key) === text);
    if (old.length > 0 && !isSafe) {
      for (const { key } of copies) this.#store.set(key, null);
      this.#store.set(ownerKey, null);
      return false;
    }
    for (const key of old) this.#store.set(key, null);
    return true;
  }
}

const accounts = new AccountStorage(pageStore);

export const currentAccountId = (): string | null => accounts.currentId();
/** The current account's form of a storage key. Stores must ask for it at each access, since the account may change. */
export const scopedKey = (key: string, accountId?: string | null): string => accounts.scopedKey(key, accountId);
export const adoptAccount = (accountId: string): { changed: boolean; migrated: boolean } => accounts.adopt(accountId);
export const accountDataDbName = (accountId?: string | null): string => accounts.dbName(accountId);
/** Deletes the account's stored data. From then on this page stores nothing, and it must reload. */
export function wipeAccountData(accountId: string): void {
  accounts.wipe(accountId);
  pageStore.close();
}

/** Tells when the account that this page is open for is deleted in another tab. */
export const onDeletedElsewhere = (listener: (accountId: string) => void): Unsubscribe =>
  onStorage(({ key, oldValue, newValue }) => {
    if (key === currentKey && newValue === null && oldValue !== null && oldValue === currentAccountId())
      listener(oldValue);
  });

/** Tells when another of the rider's tabs has changed what is kept under the key. */
export const onChangeElsewhere = (storageKey: string, listener: () => void): Unsubscribe =>
  onStorage(({ key }) => {
    if (key === scopedKey(storageKey)) listener();
  });

/** Listens to changes of the storage. Browsers report them only to the other tabs, not to the one that wrote. */
function onStorage(listener: (event: StorageEvent) => void): Unsubscribe {
  addEventListener("storage", listener);
  return () => removeEventListener("storage", listener);
}

/**
 * Deletes the account's ride database. Resolves within about 2 s in any case: a deletion that waits behind another
 * tab's blocked one gets no event.
 */
export function deleteAccountDb(accountId: string): Promise<void> {
  return settleWithin(
    new Promise((resolve) => {
      try {
        const request = indexedDB.deleteDatabase(accountDataDbName(accountId));
        request.onsuccess = request.onerror = request.onblocked = () => resolve();
      } catch {
        resolve();
      }
    }),
    2000,
  );
}

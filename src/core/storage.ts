/**
 * Texts under keys, in a browser storage that may be full, blocked or missing. Never throws: what can't be read is
 * null, a failed write is dropped.
 */
export class TextStore {
  readonly #find: () => Storage | undefined;
  #storage: Storage | null | undefined;
  #isClosed = false;

  constructor(find: () => Storage | undefined) {
    this.#find = find;
  }

  get(key: string): string | null {
    return this.#try((storage) => storage.getItem(key), null);
  }

  get isClosed(): boolean {
    return this.#isClosed;
  }

  /** From now on, nothing is written. */
  close(): void {
    this.#isClosed = true;
  }

  /** `null` removes the key. */
  set(key: string, text: string | null): void {
    if (!this.#isClosed)
      this.#try((storage) => (text === null ? storage.removeItem(key) : storage.setItem(key, text)), undefined);
  }

  keys(): string[] {
    return this.#try((storage) => Array.from({ length: storage.length }, (_, i) => storage.key(i) ?? ""), []);
  }

  #try<T>(use: (storage: Storage) => T, otherwise: T): T {
    try {
      // Where the browser blocks the storage, merely asking for it throws.
      if (this.#storage === undefined) {
        this.#storage = null;
        this.#storage = this.#find() ?? null;
      }
      return this.#storage ? use(this.#storage) : otherwise;
    } catch {
      return otherwise;
    }
  }
}

/**
 * The browser's lasting storage. It is closed once the account whose data this page holds is deleted: code that is
 * still running mustn't write any of it again.
 */
export const pageStore = new TextStore(() => globalThis.localStorage);
/** Storage of this tab only. It outlives a reload. */
export const tabStore = new TextStore(() => globalThis.sessionStorage);

export const storageGet = (key: string): string | null => pageStore.get(key);
export const storageSet = (key: string, text: string | null): void => pageStore.set(key, text);

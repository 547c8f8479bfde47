import { accountDataDbName } from "../../core/accountStorage";
import { pageStore } from "../../core/storage";

/**
 * Object stores of the database. New ones are added at the end. None is ever removed or changes its form: their number
 * gives the version, and an older program that is still open in another tab goes on using those it knows.
 */
const stores = ["rideMeta", "rideData"] as const;
type StoreName = (typeof stores)[number];
/**
 * The version began as 1 with two stores. Browsers create new stores only for a higher version, and refuse to open a
 * lower one.
 */
const version = stores.length - 1;

let opened: Promise<IDBDatabase> | undefined;

/** Opens the database once. After a failure, the next call tries again. */
export function openRideDatabase(): Promise<IDBDatabase> {
  if (opened) return opened;
  const opening = openVersion(version).then((database) => {
    // The account's data can only be deleted once every page has closed the database.
    database.onversionchange = () => {
      database.close();
      if (opened === opening) opened = undefined;
    };
    return database;
  });
  opened = opening;
  opening.catch(() => {
    if (opened === opening) opened = undefined;
  });
  return opening;
}

/** Opens the database in the given version, or in whichever it has. */
function openVersion(wanted?: number): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    // Checked at each attempt: once the account is deleted, nothing may create its database again.
    if (typeof indexedDB === "undefined" || pageStore.isClosed) throw new Error("Fahrten: keine Datenbank verfügbar");
    const request = indexedDB.open(accountDataDbName(), wanted);
    request.onupgradeneeded = () => {
      for (const name of stores) {
        if (!request.result.objectStoreNames.contains(name)) request.result.createObjectStore(name, { keyPath: "id" });
      }
    };
    request.onerror = () => {
      // A newer program was used in this browser and has added stores. Ours are still there.
      if (request.error?.name === "VersionError") resolve(openVersion());
      else reject(request.error ?? new Error("Fahrten: Datenbank nicht verfügbar"));
    };
    request.onsuccess = () => resolve(request.result);
  });
}

/** Begins a transaction. The browser may have closed the database by itself; then it is opened anew, once. */
async function transact(
  stores: readonly StoreName[],
  mode: IDBTransactionMode,
  durability?: IDBTransactionDurability,
): Promise<IDBTransaction> {
  const begin = async () => (await openRideDatabase()).transaction(stores, mode, { durability });
  try {
    return await begin();
  } catch {
    opened = undefined;
    return begin();
  }
}

function finished(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error ?? new Error("Fahrten: Datenbankfehler"));
  });
}

/** Resolves when the change is on the disk; with "relaxed", as soon as only a power cut could still lose it. */
export async function write(
  change: (store: (name: StoreName) => IDBObjectStore) => void,
  durability: IDBTransactionDurability = "strict",
): Promise<void> {
  const transaction = await transact(stores, "readwrite", durability);
  const done = finished(transaction);
  change((name) => transaction.objectStore(name));
  // Without an explicit commit, closing the page undoes whatever a slow disk is still busy with. With one, it often
  // doesn't.
  transaction.commit();
  await done;
}

export async function read<T>(store: StoreName, ask: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const request = ask((await transact([store], "readonly")).objectStore(store));
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error("Fahrten: Datenbankfehler"));
  });
}

/**
 * Key for a few seconds of a running ride, sorted by the number of seconds before them. Lists of stored rides never see
 * these entries.
 */
export const sliceKey = (rideId: string, fromS: number): string =>
  `running/${rideId}/${String(fromS).padStart(6, "0")}`;

/** Range of all keys of one running ride, or of all running rides. */
export function sliceKeys(rideId?: string): IDBKeyRange {
  const start = rideId === undefined ? "running/" : `running/${rideId}/`;
  return IDBKeyRange.bound(start, `${start}\uffff`);
}

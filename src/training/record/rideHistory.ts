import { accountDataDbName } from "../../core/accountStorage";
import { Emitter } from "../../core/emitter";
import type { RideMeta, RideRecord, RideSample } from "../records";

/** A ride that is stored for certain. */
export const rideSaved = new Emitter<RideRecord>();

interface RideData { id: string; samples: readonly RideSample[] }
type StoreName = "rideMeta" | "rideData";

let opened: Promise<IDBDatabase> | undefined;

/** Opens it once. After a failure the next call tries again. */
export function openRideDatabase(): Promise<IDBDatabase> {
  if (opened) return opened;
  const opening = new Promise<IDBDatabase>((resolve, reject) => {
    if (typeof indexedDB === "undefined") throw new Error("Fahrten: keine Datenbank verfügbar");
    const request = indexedDB.open(accountDataDbName(), 1);
    request.onupgradeneeded = () => {
      for (const name of ["rideMeta", "rideData"]) {
        if (!request.result.objectStoreNames.contains(name)) request.result.createObjectStore(name, { keyPath: "id" });
      }
    };
    request.onerror = () => reject(request.error ?? new Error("Fahrten: Datenbank nicht verfügbar"));
    request.onsuccess = () => {
      // Whoever deletes the account's data waits until everybody has let go.
      request.result.onversionchange = () => {
        request.result.close();
        if (opened === opening) opened = undefined;
      };
      resolve(request.result);
    };
  });
  opened = opening;
  opening.catch(() => { if (opened === opening) opened = undefined; });
  return opening;
}

/** The browser may have closed the database behind our back; then it is opened anew, once. */
async function transact(stores: StoreName[], mode: IDBTransactionMode): Promise<IDBTransaction> {
  // Told for certain only when it is on the disk.
  const begin = async () => (await openRideDatabase()).transaction(stores, mode, { durability: "strict" });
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

async function write(change: (store: (name: StoreName) => IDBObjectStore) => void): Promise<void> {
  const transaction = await transact(["rideMeta", "rideData"], "readwrite");
  const done = finished(transaction);
  change((name) => transaction.objectStore(name));
  await done;
}

async function read<T>(store: StoreName, ask: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const request = ask((await transact([store], "readonly")).objectStore(store));
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error("Fahrten: Datenbankfehler"));
  });
}

let askedToPersist = false;

/** True once the ride is on the disk, whole. Never rejects. */
export async function saveRide(ride: RideRecord): Promise<boolean> {
  const { samples, ...meta } = ride;
  try {
    await write((store) => {
      store("rideMeta").put(meta);
      store("rideData").put({ id: ride.id, samples } satisfies RideData);
    });
  } catch (error) {
    console.warn("Fahrt nicht gespeichert", error);
    return false;
  }
  // Browsers may clear what was never asked to last.
  if (!askedToPersist) void navigator.storage?.persist?.().catch(() => {});
  askedToPersist = true;
  // A listener's fault doesn't make the ride any less stored.
  try { rideSaved.emit(ride); } catch (error) { console.error(error); }
  return true;
}

/** Newest first; empty when the history can't be read. */
export async function listSavedRides(): Promise<RideMeta[]> {
  try {
    const rides = await read("rideMeta", (store) => store.getAll() as IDBRequest<RideMeta[]>);
    return rides.toSorted((a, b) => b.startedAt - a.startedAt);
  } catch {
    return [];
  }
}

export async function loadSavedRide(id: string): Promise<RideRecord | null> {
  try {
    const [meta, data] = await Promise.all([
      read("rideMeta", (store) => store.get(id) as IDBRequest<RideMeta | undefined>),
      read("rideData", (store) => store.get(id) as IDBRequest<RideData | undefined>),
    ]);
    return meta && data ? { ...meta, samples: data.samples } : null;
  } catch {
    return null;
  }
}

/** Rejects when the ride is still there. */
export async function deleteSavedRide(id: string): Promise<void> {
  await write((store) => {
    store("rideMeta").delete(id);
    store("rideData").delete(id);
  });
}

/** The fastest on this course among those that went (nearly) all the way. */
export async function bestRideOnRoute(routeId: string): Promise<RideRecord | null> {
  const rides = (await listSavedRides()).filter((ride) => ride.routeId === routeId && ride.distanceM > 0 && ride.durationS > 0);
  const longestM = Math.max(0, ...rides.map(({ distanceM }) => distanceM));
  const [best] = rides
    .filter(({ distanceM }) => distanceM >= 0.9 * longestM)
    .toSorted((a, b) => b.distanceM / b.durationS - a.distanceM / a.durationS);
  return best ? loadSavedRide(best.id) : null;
}

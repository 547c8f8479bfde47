import { Emitter } from "../../core/emitter";
import { number, oneOf, record } from "../../core/storedFields";
import { rideKinds, type RideMeta, type RideRecord, type RideSample } from "../records";
import { read, sliceKeys, write } from "./rideDatabase";
import { dropSlices } from "./runningRides";
import { withRiddenDistance } from "./samples";

/** Tells of each ride once it is stored for certain. */
export const rideSaved = new Emitter<RideRecord>();

interface RideData {
  id: string;
  samples: readonly RideSample[];
}

const count = number(0, 0, Infinity);
/** Whether a time is valid: not every number has a date. */
const isMoment = (ms: unknown): ms is number =>
  typeof ms === "number" && ms >= 0 && !Number.isNaN(new Date(ms).getTime());
/** Reads what lists show of a stored ride. Fields that didn't exist yet when it was stored get their defaults. */
const readMeta = (stored: { id: string }): RideMeta =>
  record<RideMeta>({
    id: () => stored.id,
    kind: oneOf(rideKinds, "free"),
    title: (title) => (typeof title === "string" ? title : ""),
    routeId: (id) => (typeof id === "string" ? id : undefined),
    startedAt: (at) => [at, Number(stored.id)].find(isMoment) ?? 0,
    // Distances below 0 are repaired when the rides are listed.
    distanceM: number(0, -Infinity, Infinity),
    ftpW: count,
    durationS: count,
    avgPowerW: count,
    maxPowerW: count,
    ascentM: count,
    kcal: count,
    avgHr: (bpm) => (typeof bpm === "number" ? bpm : null),
  })(stored);

let askedToPersist = false;

function put({ samples, ...meta }: RideRecord): Promise<void> {
  return write((store) => {
    store("rideMeta").put(meta);
    store("rideData").put({ id: meta.id, samples } satisfies RideData);
  });
}

/** Stores a ride. True once all of it is on the disk, false when that failed. Never rejects. */
export async function saveRide(ride: RideRecord): Promise<boolean> {
  try {
    await put(ride);
  } catch (error) {
    console.warn("Fahrt nicht gespeichert", error);
    return false;
  }
  // Browsers may delete data unless the page has asked for persistent storage.
  if (!askedToPersist) void navigator.storage?.persist?.().catch(() => {});
  askedToPersist = true;
  announceRide(ride);
  return true;
}

/**
 * Announces a stored ride to points and uploads, and only then deletes what was written down while riding. If the page
 * is closed in between, the next start announces it again.
 */
export function announceRide(ride: RideRecord): void {
  // A listener's fault doesn't make the ride any less stored.
  try {
    rideSaved.emit(ride);
  } catch (error) {
    console.error(error);
  }
  dropSlices(ride.id).catch(console.warn);
}

/** Returns all stored rides, newest first; empty when the history can't be read. */
export async function listSavedRides(): Promise<RideMeta[]> {
  try {
    const rides = await read("rideMeta", (store) => store.getAll() as IDBRequest<{ id: string }[]>);
    const sound = await Promise.all(rides.map(readMeta).map(async (ride) => (ride.distanceM < 0 ? mend(ride) : ride)));
    return sound.toSorted((a, b) => b.startedAt - a.startedAt);
  } catch {
    return [];
  }
}

/** Reads the seconds of a ride; null when they are missing or damaged. */
async function readSamples(id: string): Promise<readonly RideSample[] | null> {
  const data = await read("rideData", (store) => store.get(id) as IDBRequest<Partial<RideData> | undefined>);
  return Array.isArray(data?.samples) &&
    data.samples.every((sample?: Partial<RideSample>) => Number.isFinite(sample?.powerW))
    ? data.samples
    : null;
}

/** Repairs a ride with a negative distance, which would take away from the total of all rides. */
async function mend(meta: RideMeta): Promise<RideMeta> {
  const samples = await readSamples(meta.id);
  if (!samples) return { ...meta, distanceM: 0 };
  const ride = withRiddenDistance(meta, samples);
  await put(ride).catch(() => {});
  return readMeta(ride);
}

export async function loadSavedRide(id: string): Promise<RideRecord | null> {
  try {
    const [meta, samples] = await Promise.all([
      read("rideMeta", (store) => store.get(id) as IDBRequest<{ id: string } | undefined>),
      readSamples(id),
    ]);
    return meta && samples ? { ...readMeta(meta), samples } : null;
  } catch {
    return null;
  }
}

/** Deletes a ride. Rejects when it is still there. */
export async function deleteSavedRide(id: string): Promise<void> {
  await write((store) => {
    store("rideMeta").delete(id);
    store("rideData").delete(id);
    store("rideData").delete(sliceKeys(id));
  });
}

/** Finds the fastest ride on a course among those that went all the way, or nearly. */
export async function bestRideOnRoute(routeId: string): Promise<RideRecord | null> {
  const rides = (await listSavedRides()).filter(
    (ride) => ride.routeId === routeId && ride.distanceM > 0 && ride.durationS > 0,
  );
  const longestM = Math.max(0, ...rides.map(({ distanceM }) => distanceM));
  const [best] = rides
    .filter(({ distanceM }) => distanceM >= 0.9 * longestM)
    .toSorted((a, b) => b.distanceM / b.durationS - a.distanceM / a.durationS);
  return best ? loadSavedRide(best.id) : null;
}

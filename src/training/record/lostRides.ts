import { sleep } from "../../core/sleep";
import type { MarksRidden } from "../progress/progressRecord";
import { shortestRideS, type RideRecord } from "../records";
import { read, sliceKeys } from "./rideDatabase";
import { announceRide, loadSavedRide, saveRide } from "./rideHistory";
import { dropSlices, lockName, runningRides, type RideSlice } from "./runningRides";
import { summarizeRide } from "./samples";

/** Gives a ride its points. Called before the ride is stored, as at a finish. */
type Award = (ride: RideRecord, marks: MarksRidden) => void;

/**
 * Stores the rides that ended with a crash, a reload or a closed tab, and those that could not be stored before.
 * Returns how many.
 */
export async function saveLostRides(award: Award, pause = () => sleep(3000)): Promise<number> {
  if (!runningRides) return 0;
  const keys = await read("rideData", (store) => store.getAllKeys(sliceKeys()) as IDBRequest<string[]>);
  let count = 0;
  /**
   * Saves the rides whose lock is free, and returns the others: they are still being ridden, or are being saved right
   * now.
   */
  const saveFree = async (rideIds: Iterable<string>): Promise<string[]> => {
    const taken: string[] = [];
    for (const rideId of rideIds) {
      await navigator.locks.request(lockName(rideId), { ifAvailable: true }, async (lock) => {
        try {
          if (!lock) taken.push(rideId);
          else if (await saveLostRide(rideId, award)) count++;
        } catch (error) {
          console.warn("Unterbrochene Fahrt nicht gespeichert", error);
        }
      });
    }
    return taken;
  };
  const taken = await saveFree(new Set(keys.map((key) => key.split("/")[1])));
  if (taken.length === 0) return count;
  // Browsers keep the lock of a closed tab for a moment.
  await pause();
  await saveFree(taken);
  return count;
}

async function saveLostRide(rideId: string, award: Award): Promise<boolean> {
  const slices = await read("rideData", (store) => store.getAll(sliceKeys(rideId)) as IDBRequest<RideSlice[]>);
  const last = slices.at(-1);
  if (!last) return false;
  const ride = summarizeRide(
    last.ride,
    slices.flatMap(({ samples }) => samples),
  );
  // Done before the length is checked: a slow disk may have written down little of a long ride that was then stored
  // whole.
  if ((await read("rideMeta", (store) => store.getKey(rideId))) !== undefined) {
    announceRide((await loadSavedRide(rideId)) ?? ride);
    return false;
  }
  if (ride.durationS < shortestRideS) {
    await dropSlices(rideId);
    return false;
  }
  if (last.marks) award(ride, { ...last.marks, segs: slices.flatMap(({ marks }) => marks?.segs ?? []) });
  return saveRide(ride);
}

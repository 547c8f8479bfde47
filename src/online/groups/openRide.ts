import { scopedKey } from "../../core/accountStorage";
import { tabStore } from "../../core/storage";
import { groupStore } from "./client/groupStore";
import { ridePhase } from "./protocol/rides";

const storageKey = "tarnwell.groups.open.v1";

/** Remembers the ride whose page is open, null once the rider has left it. */
export const keepOpenRide = (code: string | null): void => tabStore.set(scopedKey(storageKey), code);

/**
 * Code of the ride whose page was open, or that was being ridden, when the page was loaded anew. Undefined once it is
 * too late to set out.
 */
export function leftOpenRide(nowMs = Date.now()): string | undefined {
  const code = tabStore.get(scopedKey(storageKey));
  const ride = code === null ? undefined : groupStore().rides.find((known) => known.code === code);
  return ride && ridePhase(ride.start, nowMs) !== "over" ? ride.code : undefined;
}

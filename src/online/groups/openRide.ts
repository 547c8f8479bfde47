import { scopedKey } from "../../core/accountStorage";
import { tabStore } from "../../core/storage";
import { groupStore } from "./client/groupStore";
import { ridePhase } from "./protocol/rides";

const storageKey = "tarnwell.groups.open.v1";

/** Null once the rider has left the ride's page. */
export const keepOpenRide = (code: string | null): void => tabStore.set(scopedKey(storageKey), code);

/** The ride whose page was open, or that was being ridden, when the page was loaded anew: as long as one can still set out. */
export function leftOpenRide(nowMs = Date.now()): string | undefined {
  const code = tabStore.get(scopedKey(storageKey));
  const ride = code === null ? undefined : groupStore().rides.find((known) => known.code === code);
  return ride && ridePhase(ride.start, nowMs) !== "over" ? ride.code : undefined;
}

import type { Unsubscribe } from "../../core/emitter";
import { rideSaved } from "../record/rideHistory";
import type { RideMeta } from "../records";
import type { LedgerEntry, MarksRidden } from "./progressRecord";
import { progressStore, type ProgressStore } from "./progressStore";

/** Both FTP tests have such an id: "ftp-ramp" and "ftp-20". */
export const isFtpRideId = (routeId: string | undefined): boolean => /^ftp[-_]/i.test(routeId ?? "");

/**
 * What a ride achieved, apart from the marks of its course. `plannedS` is the length of its workout; null without a
 * planned one.
 */
export function ledgerEntryOfRide(
  { id, kind, title, routeId, startedAt, durationS, distanceM, ascentM }: RideMeta,
  plannedS: number | null,
): Omit<LedgerEntry, "pts"> {
  const ftp = isFtpRideId(routeId) && durationS >= 300;
  const isWhole = plannedS === null ? routeId === "hr-control" && durationS >= 1200 : durationS >= 0.9 * plannedS;
  const workout = !ftp && kind === "workout" && isWhole;
  return {
    id,
    at: startedAt,
    kind,
    title,
    durationS,
    distM: distanceM,
    ascentM,
    done: { ...(ftp && { ftp }), ...(workout && { workout }) },
  };
}

/** Awards a ride that never came to its finish card, with what it had achieved on the marks. */
export function awardLostRide(ride: RideMeta, marks: MarksRidden, store: ProgressStore = progressStore): void {
  store.award({ ...ledgerEntryOfRide(ride, null), ...marks });
}

let isInstalled = false;

/**
 * Awards every ride once it is stored, except those that were awarded at their finish. `plannedS` knows the length of a
 * workout by its id.
 */
export function awardSavedRides(
  plannedS: (routeId: string) => number | null,
  store: ProgressStore = progressStore,
): Unsubscribe {
  if (isInstalled) return () => {};
  isInstalled = true;
  const stop = rideSaved.on((ride) => {
    if (!store.hasRide(ride.id))
      store.award(ledgerEntryOfRide(ride, ride.routeId === undefined ? null : plannedS(ride.routeId)));
  });
  return () => {
    stop();
    isInstalled = false;
  };
}

import type { RideMeta, RideRecord } from "../../training/records";
import { bestRideOnRoute, listSavedRides, loadSavedRide } from "../../training/record/rideHistory";
import type { RouteEntry } from "../../world/records";
import { lapCourseKey, routePathFor } from "../../world/routes/catalog";

/** The rides that went all the way, fastest first. */
export async function bestRidesOfRoute(
  entry: RouteEntry,
  laps: number,
  rides?: readonly RideMeta[],
): Promise<RideMeta[]> {
  const courseId = lapCourseKey(entry, laps);
  const route = routePathFor(entry);
  const fullM = route.loop ? route.length * Math.max(1, laps) : route.length;
  return (rides ?? (await listSavedRides()))
    .filter(
      ({ kind, routeId, distanceM, durationS }) =>
        kind === "world" && routeId === courseId && distanceM >= 0.97 * fullM && durationS > 0,
    )
    .toSorted((a, b) => a.durationS - b.durationS);
}

/** Loads the best ride with all its seconds, to ride against it. */
export async function loadGhostRide(entry: RouteEntry, laps: number): Promise<RideRecord | null> {
  const [best] = await bestRidesOfRoute(entry, laps);
  return best ? loadSavedRide(best.id) : bestRideOnRoute(lapCourseKey(entry, laps));
}

export interface RideHistory {
  bestRidesOfRoute: (entry: RouteEntry, laps: number) => Promise<RideMeta[]>;
  loadGhostRide: (entry: RouteEntry, laps: number) => Promise<RideRecord | null>;
}

export const rideHistory: RideHistory = { bestRidesOfRoute, loadGhostRide };

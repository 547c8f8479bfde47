import { useEffect, useState } from "react";
import { listSavedRides } from "../../training/record/rideHistory";
import { routeCatalog } from "../../world/routes/catalog";
import { bestRidesOfRoute } from "../session/bestRides";

/** Returns the fastest time on each route in seconds, for the chosen route over the chosen number of laps. */
export function useBestTimes(routeId: string, laps: number): ReadonlyMap<string, number> {
  const [rides] = useState(listSavedRides);
  const [times, setTimes] = useState<ReadonlyMap<string, number>>(new Map());
  useEffect(() => {
    let isCurrent = true;
    void (async () => {
      const found = new Map<string, number>();
      for (const route of routeCatalog) {
        const [best] = await bestRidesOfRoute(route, route.id === routeId && route.loop ? laps : 1, await rides);
        if (best) found.set(route.id, best.durationS);
      }
      if (isCurrent) setTimes(found);
    })();
    return () => {
      isCurrent = false;
    };
  }, [rides, routeId, laps]);
  return times;
}

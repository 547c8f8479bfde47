import { useEffect, useState } from "react";
import { syncPowerCurves, type PowerCurveEntry } from "../../analysis/powerCurves";
import { listSavedRides } from "../../record/rideHistory";
import type { RideMeta } from "../../records";

const none: readonly PowerCurveEntry[] = [];

/** Loads the stored rides, and their power curves a little later. */
export function useSavedRides(): {
  rides: readonly RideMeta[] | null;
  curves: readonly PowerCurveEntry[];
  reload: () => void;
} {
  const [loads, setLoads] = useState(0);
  const [rides, setRides] = useState<readonly RideMeta[] | null>(null);
  const [curves, setCurves] = useState(none);
  useEffect(() => {
    let isCurrent = true;
    void (async () => {
      const list = await listSavedRides();
      if (!isCurrent) return;
      setRides(list);
      // All of them or none: half of the rides would give a wrong form and wrong bests.
      const entries = await syncPowerCurves(list);
      if (isCurrent) setCurves(entries);
    })();
    return () => {
      isCurrent = false;
    };
  }, [loads]);
  return { rides, curves, reload: () => setLoads((count) => count + 1) };
}

import { useEffect, useState } from "react";
import { personalBests, syncPowerCurves, type PersonalBests } from "../analysis/powerCurves";
import { progressStore } from "../progress/progressStore";
import { ridesElsewhere } from "../progress/ridesElsewhere";
import { listSavedRides } from "../record/rideHistory";

export interface OtherBests {
  bests: PersonalBests;
  /** Nothing of these is known here but their points, so what beats all others here may be no best at all. */
  elsewhere: number;
}

/** The rider's bests without this ride; null until they are known. */
export function useOtherBests(rideId: string): OtherBests | null {
  const [known, setKnown] = useState<{ rideId: string; others: OtherBests }>();
  useEffect(() => {
    let isShown = true;
    void (async () => {
      const rides = await listSavedRides();
      const curves = await syncPowerCurves(rides);
      const bests = personalBests(curves.filter(({ id }) => id !== rideId));
      if (isShown) setKnown({ rideId, others: { bests, elsewhere: ridesElsewhere(progressStore.data, [...rides, { id: rideId }]) } });
    })();
    return () => { isShown = false; };
  }, [rideId]);
  return known?.rideId === rideId ? known.others : null;
}

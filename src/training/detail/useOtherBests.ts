import { useEffect, useState } from "react";
import { personalBests, syncPowerCurves, type PersonalBests } from "../analysis/powerCurves";
import { listSavedRides } from "../record/rideHistory";

/** The rider's bests without this ride; null until they are known. */
export function useOtherBests(rideId: string): PersonalBests | null {
  const [known, setKnown] = useState<{ rideId: string; bests: PersonalBests }>();
  useEffect(() => {
    let isShown = true;
    void (async () => {
      const curves = await syncPowerCurves(await listSavedRides());
      if (isShown) setKnown({ rideId, bests: personalBests(curves.filter(({ id }) => id !== rideId)) });
    })();
    return () => {
      isShown = false;
    };
  }, [rideId]);
  return known?.rideId === rideId ? known.bests : null;
}

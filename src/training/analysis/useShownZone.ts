import { useState } from "react";
import { shownPowerZone } from "./zones";

/** The power zone to show on a display that changes all the time. */
export function useShownZone(powerW: number, ftpW: number): number {
  const [before, setBefore] = useState<number>();
  const zone = shownPowerZone(powerW, ftpW, before);
  if (zone !== before) setBefore(zone);
  return zone;
}

import { useState } from "react";
import { shownPowerZone } from "./zones";

/** Returns the power zone for a live display. Close to a bound, it doesn't jump between two zones. */
export function useShownZone(powerW: number, ftpW: number): number {
  const [before, setBefore] = useState<number>();
  const zone = shownPowerZone(powerW, ftpW, before);
  if (zone !== before) setBefore(zone);
  return zone;
}

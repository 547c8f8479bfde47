import type { RiderSnapshot, RiderSnapshots } from "../../world/records";
import { wrapGap } from "../riders/loopGaps";

const nearestM = 0.6;
const farthestM = 10;
const besideM = 1.4;

interface Leader {
  rider: RiderSnapshot;
  gapM: number;
}
const found: Leader = { rider: undefined!, gapM: 0 };

/** Finds the rider whose wheel shelters `self` on the main road. The next call overwrites the returned record. */
export function leaderAhead(
  self: RiderSnapshot,
  riders: RiderSnapshots,
  lapM: number,
  loop: boolean,
): Readonly<Leader> | null {
  if (self.path) return null;
  found.gapM = Infinity;
  for (const rider of riders.values()) {
    const { visible, ghost, reverse, path, distM, lateralM } = rider;
    if (rider === self || !visible || ghost || reverse || path || Math.abs(lateralM - self.lateralM) > besideM)
      continue;
    const gapM = wrapGap(self.distM, distM, lapM, loop);
    if (gapM < nearestM || gapM > farthestM || gapM >= found.gapM) continue;
    found.gapM = gapM;
    found.rider = rider;
  }
  return found.gapM < Infinity ? found : null;
}

import { finiteOr } from "../../core/numbers";
import type { RiderSnapshots } from "../../world/records";
import { distanceGain, panFor } from "../mixer/curves";

/** Another rider in earshot, as seen from the rider who listens. */
export interface SoundNeighbour {
  id: string;
  /** Metres along the road, positive ahead of the listener. */
  along: number;
  /** Metres to the side, positive to the right. */
  lateral: number;
  dist: number;
  pan: number;
  gain: number;
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
}

const blank = (): SoundNeighbour => ({
  id: "",
  along: 0,
  lateral: 0,
  dist: 0,
  pan: 0,
  gain: 0,
  speedMs: 0,
  cadenceRpm: 0,
  powerW: 0,
});

/**
 * Finds at most `n` riders nearby, the nearest first. Callers pass their last result as `near` to have its records
 * reused.
 */
export function nearbyForSound(
  selfId: string,
  riders: RiderSnapshots,
  n = 3,
  radiusM = 40,
  near: SoundNeighbour[] = [],
): SoundNeighbour[] {
  const self = riders.get(selfId);
  let count = 0;
  for (const id of riders.keys()) {
    const rider = riders.get(id)!;
    if (!self || rider === self || rider.ghost || !rider.visible || rider.path !== self.path) continue;
    const along = rider.distM - self.distM;
    if (!(Math.abs(along) < radiusM)) continue;
    const lateral = rider.lateralM - self.lateralM;
    const dist = Math.sqrt(along * along + lateral * lateral);
    const gain = distanceGain(dist, 3, radiusM);
    if (!(dist < radiusM) || gain <= 0) continue;
    let place = count;
    while (place > 0 && near[place - 1].dist > dist) place--;
    if (place >= n) continue;
    // The last one makes room: its record moves to the new place.
    const last = Math.min(count, n - 1);
    const record = near[last] ?? blank();
    for (let i = last; i > place; i--) near[i] = near[i - 1];
    near[place] = record;
    count = last + 1;
    record.id = id;
    record.along = along;
    record.lateral = lateral;
    record.dist = dist;
    record.gain = gain;
    record.pan = panFor(lateral, dist);
    record.speedMs = finiteOr(rider.speedMs, 0);
    record.cadenceRpm = finiteOr(rider.cadenceRpm, 0);
    record.powerW = finiteOr(rider.powerW, 0);
  }
  near.length = count;
  return near;
}

/** Cutoff in Hz of the low-pass filter over another rider, who sounds muffled from behind. */
export const behindCutoff = (alongM: number): number => (alongM >= 0 ? 9000 : Math.max(2600, 9000 + 640 * alongM));

/** Whether one rider has passed the other close by. A jump doesn't count. */
export function passedBy(beforeM: number | undefined, alongM: number, lateralM: number): boolean {
  if (beforeM === undefined || !Number.isFinite(beforeM) || !Number.isFinite(alongM)) return false;
  const hasCrossed = (beforeM < 0 && alongM >= 0) || (beforeM > 0 && alongM <= 0);
  return hasCrossed && Math.abs(lateralM) < 4 && Math.abs(alongM - beforeM) < 8;
}

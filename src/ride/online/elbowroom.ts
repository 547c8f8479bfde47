import type { RiderSnapshot } from "../../world/records";
import { wrapGap } from "../riders/loopGaps";
import type { RemoteRider } from "../riders/remoteRider";

/** Metres that a rider takes up. */
const [longM, wideM] = [2.2, 0.85];
const standsMs = 0.5;
/** From the middle of the road to where nobody rides any more. */
const widestM = 3.2;
const besides = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6, -6].map((places) => places * wideM);
const mostRows = 20;

interface Taken { distM: number; lateralM: number }

/**
 * Programs know nothing of each other's room: ten friends wait at the same spot, and two may ride on like that. Here they are shown side by
 * side, and while they stand in rows behind the line. Only the picture changes; ways and times are the riders' own.
 */
export function makeRoom(riders: readonly RemoteRider[], self: Taken, lapM: number, loop: boolean): void {
  const taken: Taken[] = [self];
  const isFree = (distM: number, lateralM: number) => Math.abs(lateralM) <= widestM
    && !taken.some((other) => Math.abs(wrapGap(other.distM, distM, lapM, loop)) < longM && Math.abs(other.lateralM - lateralM) < wideM - 0.01);
  for (const rider of riders) {
    const { room, ridden, snapshot } = rider;
    if (snapshot.path) continue;
    const now = room.behindM === 0 || snapshot.speedMs < standsMs ? room : { ...room, behindM: 0 };
    if (!isFree(ridden.distM - now.behindM, ridden.lateralM + now.besideM)) Object.assign(room, freePlace(ridden, snapshot, isFree));
    else Object.assign(room, now);
    taken.push({ distM: ridden.distM - room.behindM, lateralM: ridden.lateralM + room.besideM });
  }
}

function freePlace({ distM, lateralM }: Taken, { speedMs }: RiderSnapshot, isFree: (distM: number, lateralM: number) => boolean): { besideM: number; behindM: number } {
  const rows = speedMs < standsMs ? mostRows : 1;
  for (let row = 0; row < rows; row++) {
    const behindM = row * longM;
    const besideM = besides.find((asideM) => isFree(distM - behindM, lateralM + asideM));
    if (besideM !== undefined) return { besideM, behindM };
  }
  return { besideM: 0, behindM: 0 };
}

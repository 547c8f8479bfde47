import { wrapGap } from "../riders/loopGaps";
import type { RemoteRider } from "../riders/remoteRider";

/** Metres that a rider takes up. */
const [longM, wideM] = [2.2, 0.85];
/** Two riders who are closer than this across the road touch each other's shoulders. */
const leastWideM = 0.65;
/** Free lengths, before and behind, that somebody who made room needs to ride in their own line again. */
const leavesLengths = 1.6;
const standsMs = 0.5;
/** Seconds that riders look ahead. They make room before it is needed, and nobody has to jump aside. */
const looksAheadS = 2;
/** Difference in speed from which on one rider passes the other; below it, they ride together. */
const passesMs = 0.4;
/** Nobody who makes room is drawn further from the middle of the road. */
const widestM = 3.2;
const besides = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6, -6].map((places) => places * wideM);
const mostRows = 20;

interface Taken {
  distM: number;
  lateralM: number;
  speedMs: number;
}
/** `id` is what the others know the rider by. */
export interface Self extends Taken {
  id: string;
}

/**
 * Draws riders apart who are at the same spot. Each program sends its rider's place without regard to others: ten
 * friends wait at one spot, and two may ride on like that. Here they are shown side by side, and while they stand also
 * in rows behind the line. Only the picture changes; distances and times are the riders' own. Returns whether somebody
 * near the rider was drawn aside.
 */
export function makeRoom(riders: readonly RemoteRider[], self: Self, lapM: number, loop: boolean): boolean {
  const taken: Taken[] = [self];
  let isClose = false;
  for (const rider of riders) {
    const {
      room,
      ridden,
      snapshot: { path, speedMs },
    } = rider;
    if (path) continue;
    const isFree = (behindM: number, besideM: number, lengths = 1) => {
      const [distM, lateralM] = [ridden.distM - behindM, ridden.lateralM + besideM];
      return (
        (besideM === 0 || Math.abs(lateralM) <= widestM) &&
        !taken.some((other) => {
          if (Math.abs(other.lateralM - lateralM) >= leastWideM) return false;
          const gapM = wrapGap(other.distM, distM, lapM, loop);
          const soonM = gapM + (speedMs - other.speedMs) * looksAheadS;
          return Math.min(gapM, soonM) < lengths * longM && Math.max(gapM, soonM) > -lengths * longM;
        })
      );
    };
    if (speedMs >= standsMs) room.behindM = 0;
    if (isFree(0, 0, leavesLengths)) room.besideM = room.behindM = 0;
    else if (!isFree(room.behindM, room.besideM))
      Object.assign(room, freePlace(isFree, speedMs < standsMs ? mostRows : 1, isLeftOf(rider, self) ? -1 : 1));
    isClose ||= room.besideM !== 0 && Math.abs(wrapGap(self.distM, ridden.distM, lapM, loop)) < 2 * longM;
    taken.push({ distM: ridden.distM - room.behindM, lateralM: ridden.lateralM + room.besideM, speedMs });
  }
  return isClose;
}

/**
 * Whether `rider` is drawn on the left. Both riders' programs agree: whoever is faster passes on the left, and of two
 * who keep together the ids decide.
 */
function isLeftOf({ id, snapshot: { speedMs } }: RemoteRider, self: Self): boolean {
  return Math.abs(speedMs - self.speedMs) > passesMs ? speedMs > self.speedMs : id < self.id;
}

function freePlace(
  isFree: (behindM: number, besideM: number) => boolean,
  rows: number,
  side: 1 | -1,
): { besideM: number; behindM: number } {
  for (let row = 0; row < rows; row++) {
    const behindM = row * longM;
    const placeM = besides.find((asideM) => isFree(behindM, side * asideM));
    if (placeM !== undefined) return { besideM: side * placeM, behindM };
  }
  return { besideM: 0, behindM: 0 };
}

import type { RiderSnapshot } from "../../world/records";
import type { BotRider } from "../riders/botRider";
import { clampToLane, innerLateralM, outerLateralM } from "../riders/botSteering";

/** Somebody in the pack. Only computer riders have tactics. */
export interface Member {
  snap: RiderSnapshot;
  /** Where it will be after this frame, as far as known. */
  nextM: number;
  bot?: BotRider;
  tactics?: {
    role: "ride" | "swing" | "pass" | "yield";
    dodge: -1 | 0 | 1;
    dodgeLat: number;
    lineLat: number;
    wheel: Member | undefined;
  };
}

export interface Dodge {
  dir: -1 | 1;
  lateralM: number;
}

/** What the others leave free for one rider, and who forces it aside. */
export interface Room {
  latLo: number;
  latHi: number;
  blockM: number;
  blockV: number;
  /** Where to dodge because the rider comes up from behind or beside, null if there is no need. */
  fromSelf: Dodge | null;
  /** The rider is level with this one, in a line of their own. */
  besideSelf: boolean;
  /** Where to dodge because a neighbour makes room itself, null if there is no need. */
  fromNeighbour: Dodge | null;
}

const besideM = 1.72;
/** Distance from one front wheel to the next in the same line. */
export const behindM = 1.85;
/** Somebody less than this ahead is beside the rider, not in front. */
export const wheelFromM = 0.3;
/** Less than this across the road, two riders are in the same line. */
export const besideLineM = 0.75;
/** Less than this across the road, two riders seem to ride together. */
const togetherM = 1.8;
/** Closer than this, two riders side by side are in each other's way. */
const touchM = 0.8;
/**
 * From this distance across the road on, one may ride beside the other. Less than `besideLineM`, since both weave a
 * little.
 */
export const alongsideM = 0.65;

export const noRoom = (): Room => ({
  latLo: 0,
  latHi: 0,
  blockM: 0,
  blockV: 0,
  fromSelf: null,
  besideSelf: false,
  fromNeighbour: null,
});

/** Finds the room that the others leave to `own`. Fills and returns `room`. */
export function roomAround<R extends Room>(own: Member, others: readonly Member[], self: RiderSnapshot, room: R): R {
  room.latLo = innerLateralM;
  room.latHi = outerLateralM;
  room.blockM = room.blockV = Infinity;
  room.fromSelf = room.fromNeighbour = null;
  room.besideSelf = false;
  for (const other of others) {
    const aheadM = other.nextM - own.nextM;
    const acrossM = other.snap.lateralM - own.snap.lateralM;
    const isAlongside = Math.abs(aheadM) < besideM && Math.abs(acrossM) >= alongsideM;
    if (isAlongside) {
      if (acrossM > 0) room.latHi = Math.min(room.latHi, Math.max(innerLateralM, other.snap.lateralM - besideLineM));
      else room.latLo = Math.max(room.latLo, Math.min(outerLateralM, other.snap.lateralM + besideLineM));
    }
    if (aheadM >= 0 && !isAlongside && Math.abs(acrossM) < besideLineM && other.nextM - behindM < room.blockM) {
      room.blockM = other.nextM - behindM;
      room.blockV = other.snap.speedMs;
    }
    if (other.snap === self && !own.snap.finished) {
      if (isPushed(own.snap, self, aheadM, acrossM)) room.fromSelf = dodgeFrom(self.lateralM, aheadM, acrossM);
      room.besideSelf =
        aheadM <= wheelFromM && aheadM >= -behindM && Math.abs(acrossM) >= besideLineM && Math.abs(acrossM) < togetherM;
    }
    const dodge = other.tactics?.dodge ?? 0;
    if (dodge !== 0 && other.tactics && Math.abs(aheadM) < 2.67 && -acrossM * dodge > 0 && Math.abs(acrossM) < 1.35) {
      room.fromNeighbour = { dir: dodge, lateralM: clampToLane(other.tactics.dodgeLat + 0.8 * dodge) };
    }
  }
  return room;
}

/**
 * Chooses a side to dodge to: away from the rider, and the right when both are in one line. Where the edge of the lane
 * leaves too little room, it crosses to the other side, as long as the rider is still behind. Whoever rides there makes
 * room in turn.
 */
function dodgeFrom(selfLateralM: number, aheadM: number, acrossM: number): Dodge {
  const aside = (dir: -1 | 1): Dodge => ({ dir, lateralM: clampToLane(selfLateralM + 1.2 * dir) });
  const [away, across] = acrossM <= 0 ? [aside(1), aside(-1)] : [aside(-1), aside(1)];
  return Math.abs(away.lateralM - selfLateralM) < touchM && aheadM < -besideM ? across : away;
}

/** Whether the rider would run into this one within seconds, or rides right beside it. */
function isPushed(own: RiderSnapshot, self: RiderSnapshot, aheadM: number, acrossM: number): boolean {
  const across = Math.abs(acrossM);
  if (Math.abs(aheadM) < 1.47 && across < 1) return true;
  const isBehind = across < 0.35;
  const closingMs = self.speedMs - own.speedMs;
  if (isBehind && aheadM < 0 && aheadM > -behindM && closingMs > 0) return true;
  if (aheadM >= 0 || across >= 0.95 || closingMs <= (isBehind ? 0.25 : 0.1)) return false;
  return (-aheadM - 1.67) / closingMs < (isBehind ? 2.5 : 3);
}

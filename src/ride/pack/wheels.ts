import type { RiderSnapshot } from "../../world/records";
import { clampToLane } from "../riders/botSteering";
import { besideLineM, wheelFromM, type Member } from "./room";

/**
 * Longest gap at which a rider stays on a wheel. Further behind, riders go at their own pace, and look out for another
 * one.
 */
export const wheelToM = 7;

function isWheel(own: Member, { snap, nextM, tactics }: Member): boolean {
  const aheadM = nextM - own.nextM;
  return (
    aheadM > wheelFromM &&
    aheadM <= 22 &&
    Math.abs(snap.lateralM - own.snap.lateralM) <= 2.6 &&
    snap.visible &&
    !snap.finished &&
    (tactics?.role ?? "ride") === "ride"
  );
}

/**
 * Finds the nearest wheel to follow. Whoever is on a wheel, `held`, stays there: only somebody who comes into that line
 * takes its place, and nobody who is just being passed.
 */
export function wheelAhead(own: Member, others: readonly Member[], held: Member | undefined): Member | undefined {
  const keeps = held !== undefined && held.nextM - own.nextM <= wheelToM && isWheel(own, held);
  let nearest: Member | undefined;
  for (const other of others) {
    if (!isWheel(own, other) || (nearest && other.nextM >= nearest.nextM)) continue;
    const comesIn = other.tactics?.wheel === held && other.snap.speedMs > own.snap.speedMs - 1;
    if (!keeps || other === held || comesIn || Math.abs(other.snap.lateralM - own.snap.lateralM) < besideLineM)
      nearest = other;
  }
  return nearest;
}

export function hasFollower({ snap, nextM }: Member, others: readonly Member[]): boolean {
  for (const other of others) {
    const behindM = nextM - other.nextM;
    if (behindM >= wheelFromM && behindM <= 4.5 && Math.abs(other.snap.lateralM - snap.lateralM) <= 1) return true;
  }
  return false;
}

/**
 * Finds the place across the road where a rider gets past a wheel, on the left first. Those who follow this very rider
 * make way.
 */
export function freeSide(snap: RiderSnapshot, wheel: RiderSnapshot, others: readonly Member[]): number | undefined {
  return [wheel.lateralM - 1.15, wheel.lateralM + 1.15].find(
    (lateralM) =>
      clampToLane(lateralM) === lateralM &&
      !others.some(
        ({ snap: other, tactics }) =>
          other !== wheel &&
          tactics?.wheel?.snap !== snap &&
          other.distM > snap.distM - 2.5 &&
          other.distM < wheel.distM + 6 &&
          Math.abs(other.lateralM - lateralM) < 0.85,
      ),
  );
}

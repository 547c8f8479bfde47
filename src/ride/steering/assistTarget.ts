import { finiteOr } from "../../core/numbers";
import type { RiderSnapshot } from "../../world/records";
import { keepRightM, roadEdgeM } from "./roadPlace";

export type AssistReason = "edge" | "oncoming" | "fork" | "draft" | "keepRight";

export interface AssistInput {
  /** Seconds since the rider last steered. */
  idleS: number;
  distM: number;
  lateralM: number;
  speedMs: number;
  /** Riders on the main route, without ghosts and those who have finished. */
  riders: readonly RiderSnapshot[];
  oncoming: readonly RiderSnapshot[];
  /** Whether a fork is announced: then nobody is led into a draft or back to the right. */
  hold: boolean;
  /**
   * Whether the rider may also be led for comfort: not if they have switched the steering aid off, nor while a friend
   * rides at the same spot.
   */
  comfort: boolean;
  /** Distance from the road's middle, in metres, up to which no side road is taken by accident. */
  keepInside?: number;
}

export interface AssistTarget {
  lat: number;
  why: AssistReason;
}

/** Strength of each kind of assist, as a share of the fastest possible sideways speed. */
export const assistStrengths: Readonly<Record<AssistReason, number>> = {
  edge: 0.6,
  oncoming: 0.7,
  fork: 0.45,
  draft: 0.35,
  keepRight: 0.3,
};

/** Lateral position; a rider further left is on the wrong side of the road. */
const middleM = -0.3;

/** Where an idle rider should be led, and why. Safety comes first and can't be switched off. */
export function assistTarget(input: AssistInput): AssistTarget | null {
  const { distM, lateralM, hold, comfort } = input;
  if (Number.isNaN(distM) || Number.isNaN(lateralM)) return null;
  const idleS = finiteOr(input.idleS, 0);
  const speedMs = Math.max(0, finiteOr(input.speedMs, 0));
  const insideM =
    input.keepInside === undefined || Number.isNaN(input.keepInside) ? Infinity : Math.max(0, input.keepInside);
  const outM = Math.abs(lateralM);
  const side = Math.sign(lateralM);
  if (idleS >= 0.6 && speedMs > 0.5) {
    if (outM > roadEdgeM) return { lat: side * Math.min(4.2, insideM), why: "edge" };
    if (outM > insideM + 0.05) return { lat: side * insideM, why: "fork" };
  }
  if (speedMs < 2) return null;
  if (lateralM < middleM && idleS >= 0.6 && isSomebodyComing(input, speedMs))
    return { lat: keepRightM, why: "oncoming" };
  if (hold || !comfort) return null;
  if (idleS >= 1.2) {
    const wheel = wheelToFollow(input, speedMs);
    if (wheel && isLaneFree(input, wheel.lateralM)) return { lat: wheel.lateralM, why: "draft" };
    if (input.riders.some((rider) => isAhead(rider, distM) && Math.abs(rider.lateralM - lateralM) < 0.2)) return null;
  }
  return lateralM < middleM && idleS >= 4 && isLaneFree(input, keepRightM)
    ? { lat: keepRightM, why: "keepRight" }
    : null;
}

function isAhead(rider: RiderSnapshot, distM: number): boolean {
  const gapM = rider.distM - distM;
  return gapM >= 0.8 && gapM <= 12;
}

/** Whether an oncoming cyclist is in the rider's way and less than four seconds off. */
function isSomebodyComing({ oncoming, distM, lateralM }: AssistInput, speedMs: number): boolean {
  return oncoming.some((rider) => {
    const gapM = rider.distM - distM;
    return gapM > 0 && gapM < 4 * (speedMs + Math.max(0, rider.speedMs)) && Math.abs(rider.lateralM - lateralM) < 1.6;
  });
}

/**
 * Finds the nearest rider ahead to draft behind. Those about to be overtaken, on the wrong side of the road or in line
 * already don't count.
 */
function wheelToFollow({ riders, distM, lateralM }: AssistInput, speedMs: number): RiderSnapshot | undefined {
  let nearest: RiderSnapshot | undefined;
  for (const rider of riders) {
    const acrossM = Math.abs(rider.lateralM - lateralM);
    if (!isAhead(rider, distM) || acrossM < 0.2 || acrossM > 1.8) continue;
    const closingMs = speedMs - rider.speedMs;
    const isPassed = closingMs > 1.2 || (closingMs > 0.25 && (rider.distM - distM - 1.8) / closingMs < 4);
    const isOnTheLeft = rider.lateralM < middleM && rider.lateralM < lateralM;
    if (isPassed || isOnTheLeft) continue;
    if (!nearest || rider.distM < nearest.distM) nearest = rider;
  }
  return nearest;
}

function isLaneFree({ riders, distM, lateralM }: AssistInput, targetM: number): boolean {
  const [from, to] = [Math.min(lateralM, targetM) - 0.6, Math.max(lateralM, targetM) + 0.6];
  return !riders.some(
    (rider) =>
      Math.abs(rider.distM - distM) < 3 &&
      rider.lateralM > from &&
      rider.lateralM < to &&
      Math.abs(rider.lateralM - lateralM) > 0.3,
  );
}

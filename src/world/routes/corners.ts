import { clamp } from "../../core/numbers";
import { cornerSpeed } from "../../core/ridePhysics";
import type { RoutePath, RoutePoint } from "../records";

/** Deceleration of riders who brake for a corner, in m/s². */
export const cornerBrakingMs2 = 2.5;
/** Sideways acceleration in a corner for riders who lean by 25°, in m/s². */
const sideMs2 = cornerSpeed(1, (25 * Math.PI) / 180) ** 2;
const reachM = 160;
const stepM = 4;
/** Metres before and behind a place between which the road's curvature is measured. */
const usualWindowM = 6;

const before: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const after: RoutePoint = { ...before };

/**
 * Arguments and result of `measure`. The search for corners calls it about eighty times a frame: each time, numbers
 * handed over as arguments would be garbage.
 */
const measured = { atM: 0, halfWindowM: 0, curvature: 0 };

function measure(route: RoutePath): void {
  const { atM, halfWindowM } = measured;
  route.pointAt(atM - halfWindowM, before);
  route.pointAt(atM + halfWindowM, after);
  const cross = before.dirX * after.dirZ - before.dirZ * after.dirX;
  const dot = before.dirX * after.dirX + before.dirZ * after.dirZ;
  measured.curvature = Math.atan2(cross, dot) / (2 * halfWindowM);
}

/** Returns the curvature of the road in radians per metre, positive where it turns right. */
export function roadCurvature(route: RoutePath, distanceM: number, halfWindowM = usualWindowM): number {
  measured.atM = distanceM;
  measured.halfWindowM = halfWindowM;
  measure(route);
  return measured.curvature;
}

/**
 * Returns the highest speed from which a rider can still brake for every corner ahead, in m/s; infinite on a straight.
 */
export function cornerLimitAhead(route: RoutePath, distanceM: number, backwards = false): number {
  let limit = Infinity;
  // Stops where a rider could have braked to a standstill from the speed found so far: no corner further on can lower
  // it.
  for (let aheadM = 0; aheadM <= reachM && 2 * cornerBrakingMs2 * aheadM < limit * limit; aheadM += stepM) {
    measured.atM = backwards ? distanceM - aheadM : distanceM + aheadM;
    measured.halfWindowM = usualWindowM;
    measure(route);
    const curvature = Math.abs(measured.curvature);
    if (curvature < 0.0001) continue;
    limit = Math.min(limit, Math.sqrt(sideMs2 / curvature + 2 * cornerBrakingMs2 * aheadM));
  }
  return limit;
}

export function cornerLimit(route: RoutePath, distanceM: number, speedMs: number): number {
  return Math.min(cornerLimitAhead(route, distanceM), cornerLimitAhead(route, distanceM + Math.max(0, speedMs)));
}

/**
 * Returns a function like `cornerLimitAhead` for many riders in every frame: each stretch of `tableStepM` is worked out
 * once.
 */
export function cornerLimiter(route: RoutePath, tableStepM = 5, backwards = false): (distanceM: number) => number {
  const table = new Float64Array(Math.ceil(route.length / tableStepM) + 1).fill(NaN);
  const asked = { distanceM: 0, limitMs: 0 };
  const look = () => {
    const i = clamp(Math.floor(route.wrap(asked.distanceM) / tableStepM), 1, table.length - 2);
    asked.limitMs = Infinity;
    for (let k = i - 1; k <= i + 1; k++) {
      if (Number.isNaN(table[k])) table[k] = cornerLimitAhead(route, Math.min(route.length, k * tableStepM), backwards);
      asked.limitMs = Math.min(asked.limitMs, table[k]);
    }
  };
  return (distanceM) => {
    asked.distanceM = distanceM;
    look();
    return asked.limitMs;
  };
}

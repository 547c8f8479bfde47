import { clamp } from "../../core/numbers";
import type { RoutePath } from "../../world/records";

const stepM = 25;
const measuredM = 100;
const longestM = 20_000;

/** Colour of a grade: 0 for a descent, 1 for the flat, up to 4 from 8 % on. */
export const gradeTone = (gradePct: number): number =>
  gradePct <= -2 ? 0 : gradePct < 2 ? 1 : gradePct < 5 ? 2 : gradePct < 8 ? 3 : 4;

export interface Climb {
  /** Metres until the climb begins, 0 while on it. */
  inM: number;
  lenM: number;
  pct: number;
}

/**
 * The next climb that begins within `reachM`. Flatter stretches on the way up belong to it, as long as they rise at
 * half of `thresholdPct` or more.
 */
export function nextClimb(
  route: RoutePath,
  fromM: number,
  totalM: number,
  reachM = 2000,
  thresholdPct = 2,
): Climb | null {
  const altAt = (m: number) => route.altAt(route.wrap(clamp(m, 0, totalM)));
  const gradeAt = (m: number) => ((altAt(m + measuredM) - altAt(m)) / measuredM) * 100;
  const lastM = totalM - measuredM;

  let startM = fromM;
  while (startM <= Math.min(lastM, fromM + reachM) && gradeAt(startM) < thresholdPct) startM += stepM;
  if (startM > Math.min(lastM, fromM + reachM)) return null;
  let endM = startM;
  const farthestM = Math.min(lastM, startM + longestM);
  while (endM <= farthestM && gradeAt(endM) >= thresholdPct / 2) endM += stepM;
  if (endM > farthestM) endM += measuredM - stepM;

  const lenM = Math.max(measuredM, endM - startM);
  return { inM: startM - fromM, lenM, pct: ((altAt(startM + lenM) - altAt(startM)) / lenM) * 100 };
}

import type { RoutePath, TurnInfo } from "../records";
import { roadCurvature } from "./corners";

const stepM = 5;
const firstM = 15;
const longestM = 400;
const leastDeg = 35;

/** Finds the next bend that is worth an arrow; wiggles aren't. */
export function findNextTurn(route: RoutePath, distanceM: number, reachM = 220): TurnInfo | null {
  const endM = route.loop ? Infinity : route.length - distanceM;
  if (endM < firstM) return null;
  for (let inM = firstM; inM <= reachM && inM <= endM; inM += stepM) {
    const curvature = roadCurvature(route, distanceM + inM);
    if (Math.abs(curvature) < 1 / 70) continue;
    const dir = curvature > 0 ? 1 : -1;
    let [sum, peak, atM] = [0, 0, inM];
    for (; atM - inM <= longestM && atM <= endM; atM += stepM) {
      const bend = roadCurvature(route, distanceM + atM) * dir;
      if (bend < 1 / 140) break;
      sum += bend;
      peak = Math.max(peak, bend);
    }
    const angleDeg = (sum * stepM * 180) / Math.PI;
    if (angleDeg >= leastDeg) return { inM, dir, angleDeg, sharp: peak > 1 / 25 };
    inM = Math.max(inM, atM - stepM);
  }
  return null;
}

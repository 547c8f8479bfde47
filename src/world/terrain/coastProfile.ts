import { lerp, smoothStep } from "../../core/easing";
import type { CoastProfile, RouteEntry, RoutePath } from "../records";
import { waterCuriosities } from "../routes/landmarks";
import { arcDistance, loopDistance } from "../routes/loopDistance";
import { hash3 } from "../space/random";
import { fbmNoise } from "../space/valueNoise";
import { noCoastM } from "./coarseGround";
import { villageReachOf } from "../routes/villageReach";

const headlandEveryM = 1100;
const headlandM = 190;

/**
 * How much land lies between the road's flat band and the sea: little beside low roads, headlands below high ones, and
 * room for what stands there.
 */
export function buildCoastProfile(
  { coast, seed, landmarks, villages }: RouteEntry,
  route: RoutePath,
  flatR: number,
): CoastProfile | undefined {
  if (!coast) return undefined;
  const { side, level, depth, from, to } = coast;
  const { length, ds } = route;
  const inWater = ["pier", ...waterCuriosities];
  const needs = [
    ...landmarks
      .filter((mark) => mark.side === side && !inWater.includes(mark.kind))
      .map(({ at, offset }) => ({ at: at * length, landM: offset + 25, reachM: 60 })),
    ...villages
      .filter((village) => village.side === side)
      .map((village) => ({
        at: village.at * length,
        landM: villageReachOf(village) * 0.5 + 40,
        reachM: villageReachOf(village),
      })),
  ];
  const extra = Float32Array.from(route.alts, (alt, k) => {
    const x = k * ds;
    let land = 2 + 8 * smoothStep(0.15, 0.75, fbmNoise(x / 700, 0.5, seed + 61, 2));
    const high = smoothStep(12, 22, alt - level);
    if (high > 0) land = Math.max(land, high * headlandAt(x, seed));
    for (const { at, landM, reachM } of needs) {
      land = Math.max(land, (landM - flatR - 8) * smoothStep(reachM + 200, reachM, loopDistance(x, at, length)));
    }
    return lerp(land, noCoastM, smoothStep(0, 700, arcDistance(x, from * length, to * length, length)));
  });
  return { side, level, depth, extra };
}

function headlandAt(x: number, seed: number): number {
  const n = Math.floor(x / headlandEveryM);
  const middle = 0.5 + 0.3 * (hash3(n, 3, seed + 67) - 0.5);
  return (
    headlandM *
    (0.6 + 0.4 * hash3(n, 7, seed + 67)) *
    smoothStep(240, 0, Math.abs(x / headlandEveryM - n - middle) * headlandEveryM)
  );
}

import { seededRandom } from "../../core/random";
import type { RoutePath } from "../../world/records";

/** The day's wind across the road in m/s, positive towards its right. Riders line up beside each other in it. */
export function crossWindAt(route: RoutePath, seed: number): (distanceM: number) => number {
  const random = seededRandom((seed * 7919 + 13) >>> 0);
  const from = 2 * Math.PI * random();
  const strength = 1.5 + 4 * random();
  const [x, z] = [Math.sin(from) * strength, Math.cos(from) * strength];
  const point = route.pointAt(0);
  return (distanceM) => {
    const { dirX, dirZ } = route.pointAt(distanceM, point);
    return z * dirX - x * dirZ;
  };
}

import type { Circle, WorldLayout } from "../../records";
import { villageReachOf } from "../../routes/villageReach";
import { landmarkKeepouts } from "../landmarks/siting/landmarkKeepouts";

/** Where landmarks stand in a village. */
export function takenGround(world: WorldLayout, village: number): Circle[] {
  const { def, route, scenery } = world;
  const spec = def.villages[village];
  const { x, z } = route.pointAt(spec.at * route.length);
  const landmarks = scenery.landmarks().flatMap((spot): Circle[] => spot.kind === "pylons" ? spot.masts.map((mast) => ({ ...mast, r: 4 })) : [spot]);
  return [...landmarks, ...landmarkKeepouts(world)].filter((taken) => Math.hypot(taken.x - x, taken.z - z) < villageReachOf(spec) + taken.r);
}

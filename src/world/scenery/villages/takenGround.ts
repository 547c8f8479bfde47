import { feetOf } from "../../landscape/groundUse";
import type { Circle, WorldLayout } from "../../records";
import { villageReachOf } from "../../routes/villageReach";
import { landmarkKeepouts } from "../landmarks/siting/landmarkKeepouts";

/** Where landmarks stand in a village. */
export function takenGround(world: WorldLayout, village: number): Circle[] {
  const { def, route, scenery } = world;
  const spec = def.villages[village];
  const { x, z } = route.pointAt(spec.at * route.length);
  return [...scenery.landmarks().flatMap((spot) => feetOf(spot, 4)), ...landmarkKeepouts(world)].filter(
    (taken) => Math.hypot(taken.x - x, taken.z - z) < villageReachOf(spec) + taken.r,
  );
}

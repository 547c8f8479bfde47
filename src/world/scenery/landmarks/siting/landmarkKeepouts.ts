import type { Circle, WorldLayout } from "../../../records";
import { routeLandmarks } from "./routeLandmarks";

/** Where nothing else may stand because a landmark does. */
export function landmarkKeepouts(world: WorldLayout): Circle[] {
  return routeLandmarks(world.def.id, world).filter(({ r }) => r > 0).map(({ x, z, r }) => ({ x, z, r }));
}

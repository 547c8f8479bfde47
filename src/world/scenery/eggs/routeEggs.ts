import type { Steps } from "../../../core/steps";
import type { WorldLayout } from "../../records";
import type { EggContext, EggSpot, RouteEgg } from "./egg";
import { routeEggBuilders } from "./routeEggBuilders";

/** All of a route, the same for each of its sections. No route has any so far. */
// eslint-disable-next-line require-yield -- there is nothing to look for yet
export function* placeEggs(_world: WorldLayout, _has: (model: string) => boolean): Steps<readonly RouteEgg[]> {
  return [];
}

export function buildPlacedEgg(egg: RouteEgg, spot: EggSpot, context: EggContext): void {
  routeEggBuilders[egg.kind]?.(spot, context, egg);
}

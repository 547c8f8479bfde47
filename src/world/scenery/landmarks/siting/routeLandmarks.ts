import type { WorldLayout } from "../../../records";
import type { PlacedLandmark } from "./placedLandmark";

const nowhere: readonly PlacedLandmark[] = [];

/** The landmarks of a world, found when first asked for; none when it isn't the route's. No route has any so far. */
export function routeLandmarks(_routeId: string, _world: WorldLayout): readonly PlacedLandmark[] {
  return nowhere;
}

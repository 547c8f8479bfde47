import type { WorldLayout } from "../../../records";
import type { PlacedLandmark } from "./placedLandmark";
import { siteRouteLandmarks } from "./siteRouteLandmarks";

const nowhere: readonly PlacedLandmark[] = [];
const found = new WeakMap<WorldLayout, readonly PlacedLandmark[]>();

/** The landmarks of a world, found when first asked for; none when it isn't the route's. */
export function routeLandmarks(routeId: string, world: WorldLayout): readonly PlacedLandmark[] {
  if (world.def.id !== routeId) return nowhere;
  const known = found.get(world);
  if (known) return known;
  const landmarks = siteRouteLandmarks(world);
  found.set(world, landmarks);
  return landmarks;
}

import type { WorldLayout } from "../../../records";
import { builtKinds } from "./builtKinds";
import type { PlacedLandmark } from "./placedLandmark";
import { siteRouteLandmarks } from "./siteRouteLandmarks";

const nowhere: readonly PlacedLandmark[] = [];
const standing = new WeakMap<WorldLayout, readonly PlacedLandmark[]>();

/** The landmarks of a world, found when first asked for; none when it isn't the route's. */
export function routeLandmarks(routeId: string, world: WorldLayout): readonly PlacedLandmark[] {
  if (world.def.id !== routeId) return nowhere;
  const known = standing.get(world);
  if (known) return known;
  const built: readonly string[] = builtKinds;
  const landmarks = siteRouteLandmarks(world).filter(({ kind }) => built.includes(kind));
  standing.set(world, landmarks);
  return landmarks;
}

/** For previews: also lets those stand in a world that have no model yet. To be called before anybody asks for its landmarks. */
export function standAllLandmarks(world: WorldLayout): void {
  standing.set(world, siteRouteLandmarks(world));
}

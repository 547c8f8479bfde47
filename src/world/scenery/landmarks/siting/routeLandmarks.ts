import { oncePer } from "../../../../core/oncePer";
import type { WorldLayout } from "../../../records";
import type { PlacedLandmark } from "./placedLandmark";
import { siteRouteLandmarks } from "./siteRouteLandmarks";

const nowhere: readonly PlacedLandmark[] = [];
const landmarksOf = oncePer(siteRouteLandmarks);

/** The landmarks of a world, found when first asked for; none when it isn't the route's. */
export function routeLandmarks(routeId: string, world: WorldLayout): readonly PlacedLandmark[] {
  return world.def.id === routeId ? landmarksOf(world) : nowhere;
}

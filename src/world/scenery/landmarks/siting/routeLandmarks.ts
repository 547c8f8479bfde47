import { type Steps, whole } from "../../../../core/steps";
import type { WorldLayout } from "../../../records";
import type { PlacedLandmark } from "./placedLandmark";
import { siteRouteLandmarks } from "./siteRouteLandmarks";

const nowhere: readonly PlacedLandmark[] = [];
const known = new WeakMap<WorldLayout, readonly PlacedLandmark[]>();

/**
 * Returns the landmarks of a world; none if `routeId` isn't the world's route. Nobody has to wait for
 * `findRouteLandmarks`, but without it the first call takes as long as the whole search.
 */
export function routeLandmarks(routeId: string, world: WorldLayout): readonly PlacedLandmark[] {
  return world.def.id === routeId ? (known.get(world) ?? keep(world, whole(siteRouteLandmarks(world)))) : nowhere;
}

/** Searches for a world's landmarks in steps, so that the page can paint meanwhile: it takes up to half a second. */
export function* findRouteLandmarks(world: WorldLayout): Steps {
  if (known.has(world)) return;
  const found = yield* siteRouteLandmarks(world);
  // During a pause, a call of `routeLandmarks` may have found them already.
  if (!known.has(world)) keep(world, found);
}

function keep(world: WorldLayout, found: readonly PlacedLandmark[]): readonly PlacedLandmark[] {
  known.set(world, found);
  return found;
}

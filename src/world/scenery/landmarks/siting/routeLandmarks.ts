import { type Steps, whole } from "../../../../core/steps";
import type { WorldLayout } from "../../../records";
import type { PlacedLandmark } from "./placedLandmark";
import { siteRouteLandmarks } from "./siteRouteLandmarks";

const nowhere: readonly PlacedLandmark[] = [];
const known = new WeakMap<WorldLayout, readonly PlacedLandmark[]>();

/** The landmarks of a world; none when it isn't the route's. Nobody has to wait for `findRouteLandmarks`, but without it the first who asks waits for the whole search. */
export function routeLandmarks(routeId: string, world: WorldLayout): readonly PlacedLandmark[] {
  return world.def.id === routeId ? (known.get(world) ?? keep(world, whole(siteRouteLandmarks(world)))) : nowhere;
}

/** Searches for them so that a page can paint meanwhile: it takes up to half a second. */
export function* findRouteLandmarks(world: WorldLayout): Steps {
  if (known.has(world)) return;
  const found = yield* siteRouteLandmarks(world);
  // During a pause, somebody else may have needed them.
  if (!known.has(world)) keep(world, found);
}

function keep(world: WorldLayout, found: readonly PlacedLandmark[]): readonly PlacedLandmark[] {
  known.set(world, found);
  return found;
}

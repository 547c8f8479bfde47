import { type Steps, whole } from "../../../core/steps";
import type { WorldLayout } from "../../records";
import { routePlace } from "../../routes/routePlace";
import { type RouteSurprise, tellSurprises } from "../landmarks/siting/routeSurprises";
import { eyeCatcherSpot } from "../nature/eyeCatcher";
import { ModelShelf } from "../placement/modelShelf";
import { SectionPlacer } from "../placement/sectionPlacer";
import type { EggContext, RouteEgg } from "./egg";
import { isQuiet } from "./eggPlaces";
import { findEggSpot } from "./findEggSpot";
import { eggRadiusM, eggSpotRules, type PlannedEgg, planRouteEggs } from "./planRouteEggs";

/** Metres along the route by which a surprise is moved, tried in this order: a section may be all woods or vines. */
const detoursM = [0, -1000, 1000, -2000, 2000, -3000, 3000, -4000, 4000] as const;

const known = new WeakMap<WorldLayout, readonly RouteEgg[]>();

/**
 * Finds the places of all surprises along a route. That is done once, when the world's models are there, so that
 * everybody gets the same. Surprises that have no model, or find no room, are left out.
 */
export function* placeEggs(world: WorldLayout, has: (model: string) => boolean): Steps<readonly RouteEgg[]> {
  const before = known.get(world);
  if (before) return before;
  const eggs: RouteEgg[] = [];
  const plan = world.def.city ? [] : yield* planRouteEggs(world, has);
  for (const planned of plan) {
    const sightsM = [
      ...world.scenery.landmarks().map(({ at }) => at),
      ...plan.filter((other) => other !== planned).map(({ d }) => d),
      ...eggs.map(({ d }) => d),
    ];
    for (const awayM of eggSpotRules[planned.kind].isMilestone ? [0] : detoursM) {
      const d = planned.d + awayM;
      if (awayM !== 0 && !isQuiet(world, d, sightsM)) continue;
      const egg = yield* placeEgg(world, { ...planned, d });
      if (!egg) continue;
      eggs.push(egg);
      break;
    }
  }
  const eyeCatcher = yield* eyeCatcherSpot(world);
  // Another call may have been faster between two pauses. From here on there is no pause: whoever finds the eggs relies
  // on what `tellSurprises` was told.
  const first = known.get(world) ?? eggs;
  known.set(world, first);
  tellSurprises(world, [
    ...first.map((egg) => sightOf(world, egg)),
    ...(eyeCatcher
      ? [{ ...eyeCatcher, at: eyeCatcher.d, lat: routePlace(world, eyeCatcher.x, eyeCatcher.z)?.lat ?? 0 }]
      : []),
  ]);
  return first;
}

/** Greatest radius that has to be in sight: of a herd, the middle will do. */
const mostSeenM = 8;

function sightOf({ route }: WorldLayout, { kind, d, side, x, z }: RouteEgg): RouteSurprise {
  const road = route.pointAt(d);
  return { x, z, r: Math.min(mostSeenM, eggRadiusM(kind)), at: d, lat: side * Math.hypot(x - road.x, z - road.z) };
}

function* placeEgg(world: WorldLayout, planned: PlannedEgg): Steps<RouteEgg | undefined> {
  const section = world.sections.find(({ a, b }) => planned.d >= a && planned.d < b);
  if (!section) return undefined;
  const placer = new SectionPlacer(
    { world, groundAt: (x, z) => world.grid.heightAt(x, z), shelf: new ModelShelf(new Map()), isLow: false },
    section,
  );
  yield;
  return yield* findEggSpot(placer, planned);
}

/** Like `placeEggs`, but without pauses. */
export function listRouteEggs(world: WorldLayout, has: (model: string) => boolean): readonly RouteEgg[] {
  return whole(placeEggs(world, has));
}

/** Builds a surprise, with its front towards the road. */
export function buildPlacedEgg(egg: RouteEgg, context: EggContext): void {
  const { x, z } = egg;
  eggSpotRules[egg.kind].build({ x, z, yaw: context.placer.ground.faceRoad(x, z) }, context, egg);
}

import type { Steps } from "../../../core/steps";
import type { WorldLayout } from "../../records";
import { propModels } from "../catalog/propModels";
import { type RouteEggBuilder, type RouteEggKind, routeEggKinds } from "./egg";
import { type EggPlace, type EggSearch, quietPlaces, whalePlaces } from "./eggPlaces";
import { buildBigBike } from "./route/bigBike";
import { buildEggCows } from "./route/cows";
import { buildKmGnome } from "./route/kmGnome";
import { buildTandemBear } from "./route/tandemBears";
import { buildWhale } from "./route/whale";

/** All that a surprise needs to stand beside a road. */
interface EggSpotRule {
  /** Metres around it that have to be free. */
  clearM: number;
  /** Metres that it reaches around its middle, where that is more. */
  reachM?: number;
  /** Nearest and farthest distance from its own road. */
  lateralM: readonly [nearest: number, farthest: number];
  /** Least distance from its middle to any road. */
  roadM: number;
  /** Only longer routes have one. */
  longerThanM: number;
  /** Gives the stretches that suit it, the best first. Between two, undefined is a pause in a long search. */
  places: (search: EggSearch) => Iterable<EggPlace | undefined>;
  /** Its route distance is written on it: it doesn't move on to where there is more room. */
  isMilestone?: true;
  build: RouteEggBuilder;
}

export const eggSpotRules: Readonly<Record<RouteEggKind, EggSpotRule>> = {
  kmGnome: {
    clearM: 0.6,
    lateralM: [6.6, 7.2],
    roadM: 6,
    longerThanM: 5000,
    isMilestone: true,
    places: ({ world: { route } }) => [{ d: route.length > 42_500 ? 42_000 : 4200, side: 1 }],
    build: (spot, context, { d }) => buildKmGnome(spot, context, d > 21_000 ? "42" : "4,2"),
  },
  bigBike: {
    clearM: 5,
    lateralM: [18, 28],
    roadM: 12,
    longerThanM: 3000,
    places: (search) => quietPlaces(search, 1, [0.1, 0.8]),
    build: buildBigBike,
  },
  cows: {
    clearM: 12,
    lateralM: [22, 32],
    roadM: 14,
    longerThanM: 6000,
    places: (search) =>
      search.has(propModels.cow.name) && !search.world.theme.water.ice ? quietPlaces(search, 2, [0.15, 0.7]) : [],
    build: buildEggCows,
  },
  tandemBear: {
    clearM: 9,
    lateralM: [30, 44],
    roadM: 20,
    longerThanM: 8000,
    places: (search) => quietPlaces(search, 3, [0.2, 0.6]),
    build: buildTandemBear,
  },
  // It swims where it was planned, and needs no ground.
  whale: { clearM: 0, reachM: 14, lateralM: [0, 0], roadM: 0, longerThanM: 0, places: whalePlaces, build: buildWhale },
};

/** Metres around its middle that a surprise takes up. */
export const eggRadiusM = (kind: RouteEggKind): number => eggSpotRules[kind].reachM ?? eggSpotRules[kind].clearM;

export interface PlannedEgg extends EggPlace {
  kind: RouteEggKind;
}

/** One of each kind along a route, away from its sights, its villages and each other. */
export function* planRouteEggs(world: WorldLayout, has: (model: string) => boolean): Steps<PlannedEgg[]> {
  const eggs: PlannedEgg[] = [];
  const sightsM = world.scenery.landmarks().map(({ at }) => at);
  for (const kind of routeEggKinds) {
    const { longerThanM, places } = eggSpotRules[kind];
    if (world.route.length <= longerThanM) continue;
    for (const place of places({ world, has, sightsM })) {
      if (place) {
        eggs.push({ kind, ...place });
        sightsM.push(place.d);
        break;
      }
      yield;
    }
  }
  return eggs;
}

import type { Steps } from "../../../../core/steps";
import { isDryAndLevel } from "../../../landscape/groundUse";
import { eventsNear } from "../../../routes/eventSpots";
import { villageStreetM } from "../../../routes/villageReach";
import type { Place } from "../../../records";
import { hash3 } from "../../../space/random";
import { modelBox } from "../../catalog/modelBoxes";
import { isLamp } from "../../placement/isLamp";
import { hasRoadside, routePlace } from "../../../routes/routePlace";
import type { SectionPlacer } from "../../placement/sectionPlacer";

/** Metres between two points of a path. */
export const walkStepM = 2;
const fewestPoints = 10;
const ground = { steepest: 0.3, aboveWaterM: 0.3 };
const fromRoadM = 5.2;
/** Metres that somebody keeps free to each side of their path's middle. */
const elbowM = 0.55;
/** Metres of road before and after a race over which the ways are spread that would lead through it. */
const spreadM = 30;
const postM = 0.2;

/** A way beside the road that somebody of a village walks up and down. */
export interface VillageWalk {
  points: Place[];
  speedMs: number;
  /** Decides about looks and start: no two worlds have the same people. */
  key: number;
}

/** Something that stands in the way: around a route distance, and across the road from `left` to `right`. */
interface Obstacle {
  atM: number;
  alongM: number;
  left: number;
  right: number;
}

/** The ways of all who walk in the section's villages. Asked after everything else stands there. */
export function* villageWalks(placer: SectionPlacer): Steps<VillageWalk[]> {
  const {
    world: { def },
    section: { villages },
    isLow,
  } = placer;
  const walks: VillageWalk[] = [];
  if (villages.length === 0) return walks;
  const obstacles = walkObstacles(placer);
  yield;
  for (const village of villages) {
    for (let walker = 0; walker < walkersIn(def.villages[village].houses, isLow); walker++) {
      const walk = villageWalk(placer, village, walker, obstacles);
      if (walk) walks.push(walk);
      yield;
    }
  }
  return walks;
}

function walkersIn(houses: number, isLow: boolean): number {
  return isLow ? Math.min(3, Math.floor(1 + houses / 6)) : Math.min(8, Math.floor(2 + houses / 3));
}

/**
 * The way of one of a village's walkers, who steps around what stands there. Undefined where there is too little room,
 * or a race.
 */
function villageWalk(
  placer: SectionPlacer,
  village: number,
  walker: number,
  obstacles: readonly Obstacle[],
): VillageWalk | undefined {
  const {
    world,
    world: { def, route, grid },
    groundAt,
  } = placer;
  const streetM = villageStreetM(def.villages[village]);
  const key = village * 97 + walker;
  const side = hash3(key, def.seed, 81) < 0.5 ? -1 : 1;
  const besideM = side * (6.05 + 0.3 * hash3(key, 2, 82));
  const lengthM = 40 + 50 * hash3(key, 3, 83);
  const startM = besideRaces(
    placer,
    def.villages[village].at * route.length - streetM / 2 + hash3(key, 4, 84) * Math.max(0, streetM - lengthM),
    lengthM,
    key,
  );
  const points: Place[] = [];
  for (let atM = startM; atM <= startM + lengthM; atM += walkStepM) {
    const [x, z] = placer.ground.side(atM, around(obstacles, route.wrap(atM), besideM));
    const isOpen =
      isDryAndLevel(world, x, z, ground, groundAt) &&
      grid.dRoadAt(x, z) >= fromRoadM &&
      hasRoadside(world, route.wrap(atM)) &&
      !placer.ground.isInEvent(x, z);
    if (isOpen) points.push([x, z]);
    else if (points.length > 0) break;
  }
  return points.length < fewestPoints
    ? undefined
    : { points, speedMs: 1.05 + 0.45 * hash3(key, 5, 85), key: def.seed * 31 + key };
}

/**
 * Returns where a way begins. One that would lead through a race is moved along the road: every other one before the
 * barriers, the rest behind them.
 */
function besideRaces(
  {
    world,
    world: {
      def: { seed },
      route,
    },
    section,
  }: SectionPlacer,
  startM: number,
  lengthM: number,
  key: number,
): number {
  for (const { lo, hi } of eventsNear(world, section)) {
    const lapsM = route.loop ? Math.round((startM - lo) / route.length) * route.length : 0;
    if (startM + lengthM < lo + lapsM || startM > hi + lapsM) continue;
    const awayM = walkStepM + spreadM * hash3(key, seed, 87);
    return (key + seed) % 2 === 0 ? lo + lapsM - lengthM - awayM : hi + lapsM + awayM;
  }
  return startM;
}

/** All that may stand in a walker's way, the road's own things as well as those that were placed. */
export function walkObstacles({
  world,
  world: { grid },
  ground: { road },
  placed,
  people,
  shelf,
}: SectionPlacer): Obstacle[] {
  const own = road.things.map(({ a, b, left, right }): Obstacle => ({
    atM: (a + b) / 2,
    alongM: (b - a) / 2,
    left,
    right,
  }));
  const others = [...placed, ...people]
    .filter(({ x, z }) => grid.dRoadAt(x, z) < 10)
    .flatMap(({ name, x, z }): Obstacle[] => {
      // Plain machines load only the light models of people.
      const [widthM, deepM] = modelBox(name) ?? [0, 0];
      const size = shelf.size(name) ?? { x: widthM, z: deepM };
      const place = routePlace(world, x, z);
      if (!place) return [];
      const side = Math.sign(place.lat);
      // Below the arm of a lamp one can walk.
      const [alongM, halfM, lat] = isLamp(name)
        ? [postM, postM, place.lat + side * Math.max(0, size.z / 2 - postM)]
        : [size.x / 2, size.z / 2, place.lat];
      return [{ atM: place.d, alongM, left: lat - halfM, right: lat + halfM }];
    });
  return [...own, ...others];
}

/**
 * Returns how far from the road's middle somebody gets past all that stands in the way, with the smallest step to one
 * side.
 */
function around(obstacles: readonly Obstacle[], atM: number, lateralM: number): number {
  const near = obstacles.filter((thing) => Math.abs(atM - thing.atM) <= thing.alongM + walkStepM);
  const ways = near
    .flatMap(({ left, right }) => [left - elbowM, right + elbowM])
    .toSorted((one, other) => Math.abs(one - lateralM) - Math.abs(other - lateralM));
  return (
    [lateralM, ...ways].find((way) => near.every(({ left, right }) => way <= left - elbowM || way >= right + elbowM)) ??
    lateralM
  );
}

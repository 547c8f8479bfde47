import { hash3 } from "../../../core/random";
import { deepWaterAt } from "../../landscape/groundUse";
import type { RoutePath, Side, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { apartAlong } from "../../routes/loopDistance";
import { noticedFrom } from "./noticed";

/** Where a surprise would be best. Only what swims knows its x and z already. */
export interface EggPlace {
  d: number;
  side: Side;
  x?: number;
  z?: number;
}

export interface EggSearch {
  world: WorldLayout;
  /** Whether the world has this model. */
  has: (model: string) => boolean;
  /** Route distances of all that is to be seen already. */
  sightsM: readonly number[];
}

const apartM = 600;
const fromVillageM = 350;
const fromEndM = 150;
const candidates = 40;
const stepM = 250;

const whaleOffsetsM = [50, 80, 110, 140, 170] as const;
const whaleRoomM = 10;
const whaleDepthM = 2;
const whaleFromEndM = 200;
const whaleStepM = 50;
const whalePause = 10;
/** Metres of a whale that show above the water. */
const whaleTallM = 2;

/**
 * Whether a surprise has the stretch to itself: away from the route's ends, its villages, and what else there is to
 * see.
 */
export function isQuiet(world: Pick<WorldLayout, "def" | "route">, d: number, sightsM: readonly number[]): boolean {
  const {
    def: { villages },
    route,
  } = world;
  return (
    d >= fromEndM &&
    d <= route.length - fromEndM &&
    isApart(route, d, sightsM) &&
    villages.every(({ at }) => apartAlong(route, d, at * route.length) >= fromVillageM)
  );
}

const isApart = (route: RoutePath, d: number, sightsM: readonly number[]): boolean =>
  sightsM.every((other) => apartAlong(route, d, other) >= apartM);

const chance = ({ def: { seed } }: WorldLayout, draw: number): number => hash3(draw, 977, seed);

/**
 * Quiet stretches, the nearest first to a place that chance picks from a part of the route. Two surprises with the same
 * `draw` would want the same place.
 */
export function* quietPlaces(
  { world, sightsM }: EggSearch,
  draw: number,
  [from, span]: readonly [from: number, span: number],
): Generator<EggPlace> {
  const side = chance(world, draw + 50) < 0.5 ? -1 : 1;
  const wishM = world.route.length * (from + span * chance(world, draw));
  for (let n = 0; n < candidates; n++) {
    const d = wishM + (n % 2 === 1 ? -1 : 1) * Math.ceil(n / 2) * stepM;
    if (isQuiet(world, d, sightsM)) yield { d, side };
  }
}

/** Finds water for a whale, onwards from a place that chance picks. */
export function* whalePlaces({ world, sightsM }: EggSearch): Generator<EggPlace | undefined> {
  const { field, route, theme } = world;
  if (theme.water.ice) return;
  const places = (yield* deepPlaces(world)).filter(({ d }) => isApart(route, d, sightsM));
  const drawn = Math.floor(chance(world, 4) * places.length);
  // Below a cliff, nobody would find it: then it swims at the next place along the road.
  for (const place of [...places.slice(drawn), ...places.slice(0, drawn)]) {
    yield undefined;
    const { d, x, z } = place;
    if (noticedFrom(world, { x, y: field.waterAt(x, z)! + whaleTallM, z }, d) !== undefined) yield place;
  }
}

/** Deep water that one sees from the road. */
function* deepPlaces(world: WorldLayout): Generator<undefined, Required<EggPlace>[]> {
  const { route } = world;
  const found: Required<EggPlace>[] = [];
  let step = 0;
  for (let d = whaleFromEndM; d < route.length - whaleFromEndM; d += whaleStepM) {
    for (const side of [-1, 1] as const) {
      for (const offsetM of whaleOffsetsM) {
        const { x, z } = besideRoute(route, d, offsetM * side);
        if (deepWaterAt(world, x, z, whaleDepthM, whaleRoomM) === undefined) continue;
        found.push({ d, side, x, z });
        break;
      }
    }
    if (++step % whalePause === 0) yield undefined;
  }
  return found;
}

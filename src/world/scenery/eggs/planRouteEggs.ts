import { hash3 } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import type { RoutePath, Side, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { apartAlong } from "../../routes/loopDistance";
import { propModels } from "../catalog/propModels";
import type { RouteEggKind } from "./egg";
import { noticedFrom } from "./noticed";

/** Where a surprise would be best. Only the whale has a place of its own already. */
export interface PlannedEgg { kind: RouteEggKind; d: number; side: Side; x?: number; z?: number }

type WhalePlace = Required<PlannedEgg>;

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
/** So much of it shows above the water. */
const whaleTallM = 2;

/** Whether a surprise has the stretch to itself: away from the route's ends, its villages, and what else there is to see. */
export function isQuiet(world: Pick<WorldLayout, "def" | "route">, d: number, sightsM: readonly number[]): boolean {
  const { def: { villages }, route } = world;
  return d >= fromEndM && d <= route.length - fromEndM && isApart(route, d, sightsM) && villages.every(({ at }) => apartAlong(route, d, at * route.length) >= fromVillageM);
}

const isApart = (route: RoutePath, d: number, sightsM: readonly number[]): boolean => sightsM.every((other) => apartAlong(route, d, other) >= apartM);

/** One of each kind along a route, away from its sights, its villages and each other. */
export function* planRouteEggs(world: WorldLayout, has: (model: string) => boolean): Steps<PlannedEgg[]> {
  const { def: { seed }, route, route: { length }, theme, scenery } = world;
  const eggs: PlannedEgg[] = [];
  const taken = scenery.landmarks().map(({ at }) => at);
  const random = (k: number) => hash3(k, 977, seed);
  const side = (k: number): Side => random(k + 50) < 0.5 ? -1 : 1;
  const add = (egg: PlannedEgg) => {
    taken.push(egg.d);
    eggs.push(egg);
  };
  const addNear = (kind: RouteEggKind, k: number, [from, span]: readonly [number, number]) => {
    for (let n = 0; n < candidates; n++) {
      const d = length * (from + span * random(k)) + (n % 2 === 1 ? -1 : 1) * Math.ceil(n / 2) * stepM;
      if (!isQuiet(world, d, taken)) continue;
      add({ kind, d, side: side(k) });
      return;
    }
  };

  if (length > 5000) add({ kind: "kmGnome", d: length > 42_500 ? 42_000 : 4200, side: 1 });
  if (length > 3000) addNear("bigBike", 1, [0.1, 0.8]);
  if (length > 6000 && has(propModels.cow.name) && !theme.water.ice) addNear("cows", 2, [0.15, 0.7]);
  if (length > 8000) addNear("tandemBear", 3, [0.2, 0.6]);
  if (theme.water.ice) return eggs;
  const whales = (yield* whalePlaces(world)).filter(({ d }) => isApart(route, d, taken));
  const drawn = Math.floor(random(4) * whales.length);
  // Below a cliff, nobody would find it: then it swims at the next place along the road.
  for (const whale of [...whales.slice(drawn), ...whales.slice(0, drawn)]) {
    yield;
    const { d, x, z } = whale;
    if (noticedFrom(world, { x, y: world.field.waterAt(x, z)! + whaleTallM, z }, d) === undefined) continue;
    add(whale);
    break;
  }
  return eggs;
}

/** Deep water that one sees from the road. */
function* whalePlaces({ route, field, grid }: WorldLayout): Steps<WhalePlace[]> {
  const found: WhalePlace[] = [];
  const isDeep = (x: number, z: number) => {
    const level = field.waterAt(x, z);
    return level !== undefined && ([[0, 0], [whaleRoomM, 0], [-whaleRoomM, 0], [0, whaleRoomM], [0, -whaleRoomM]] as const).every(([dx, dz]) => grid.heightAt(x + dx, z + dz) <= level - whaleDepthM);
  };
  let step = 0;
  for (let d = whaleFromEndM; d < route.length - whaleFromEndM; d += whaleStepM) {
    for (const side of [-1, 1] as const) {
      for (const offsetM of whaleOffsetsM) {
        const { x, z } = besideRoute(route, d, offsetM * side);
        if (!isDeep(x, z)) continue;
        found.push({ kind: "whale", d, side, x, z });
        break;
      }
    }
    if (++step % whalePause === 0) yield;
  }
  return found;
}

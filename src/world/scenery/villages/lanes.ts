import { houseCircle, isClearOf, isDryAndLevel } from "../../landscape/groundUse";
import type { Circle, Place, Side, VillageHouse, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { roadHalfWidthM, shoulderWidthM } from "../../routes/roadProfile";
import { routePlace } from "../../routes/routePlace";
import { isOpenRoadside } from "./openRoadside";

/** A way from the road to a house. */
export interface Lane {
  house: VillageHouse;
  /** Route distance at which it leaves the road. */
  atM: number;
  side: Side;
  /** Its course, from the road's edge to before the house. */
  path: readonly Place[];
}

export const laneHalfM = 1.3;
const edgeM = roadHalfWidthM + shoulderWidthM - 0.3;
/** Metres from the road's middle up to which a lane leads straight away from it, past walls. */
const behindWallsM = 9.4;
/** Metres along the road, seen from the house, at which its lane may meet the road. The best come first. */
const bendsM = [0, 5, -5, 10, -10, 16, -16];
const everyM = 1.5;
/** Metres between a lane's edge and other houses. */
const besideHouseM = 0.5;
const ground = { steepest: 0.45, aboveWaterM: 0.4 };

/** Returns a lane for each house that has a free way to the road. */
export function villageLanes(
  world: WorldLayout,
  homes: readonly VillageHouse[],
  all: readonly VillageHouse[],
  taken: readonly Circle[],
): Lane[] {
  return homes.flatMap((house) => {
    for (const bendM of bendsM) {
      const lane = laneTo(world, house, bendM);
      if (lane && isPassable(world, lane, all, taken)) return [lane];
    }
    return [];
  });
}

function laneTo(world: WorldLayout, house: VillageHouse, bendM: number): Lane | undefined {
  const { route } = world;
  const place = routePlace(world, house.x, house.z);
  if (!place) return undefined;
  const { d, lat } = place;
  const side = lat < 0 ? -1 : 1;
  const atM = route.wrap(d + bendM);
  if (!isOpenRoadside(world, atM, side)) return undefined;
  const beside = (distanceM: number, lateralM: number): Place => {
    const { x, z } = besideRoute(route, route.wrap(distanceM), side * lateralM);
    return [x, z];
  };
  // The lane ends at the yard before the house.
  const endM = Math.abs(lat) - houseCircle(house, 0.8, 0.6).r;
  return {
    house,
    atM,
    side,
    path: [
      beside(atM, edgeM),
      beside(atM, Math.min(behindWallsM, endM)),
      ...(endM > behindWallsM + 1 ? [beside(d, endM)] : []),
    ],
  };
}

function isPassable(
  world: WorldLayout,
  { house, path }: Lane,
  all: readonly VillageHouse[],
  taken: readonly Circle[],
): boolean {
  const others = [
    ...all.filter((other) => other !== house).map((other) => houseCircle(other, besideHouseM, 0.6)),
    ...taken,
  ];
  return alongPath(path, everyM).every(
    ([x, z]) => isDryAndLevel(world, x, z, ground) && isClearOf(others, { x, z }, laneHalfM),
  );
}

/** Returns places on a path at about equal distances, its end included. */
export function alongPath(path: readonly Place[], stepM: number): Place[] {
  const places = path.slice(1).flatMap(([toX, toZ], i) => {
    const [fromX, fromZ] = path[i];
    const steps = Math.max(1, Math.round(Math.hypot(toX - fromX, toZ - fromZ) / stepM));
    return Array.from({ length: steps }, (_, k): Place => [
      fromX + ((toX - fromX) * k) / steps,
      fromZ + ((toZ - fromZ) * k) / steps,
    ]);
  });
  return [...places, path.at(-1)!];
}

import { oncePer } from "../../../core/oncePer";
import type { Circle, RoutePoint, Side, WorldLayout } from "../../records";
import { walkEndM } from "../../routes/roadProfile";
import { villageCircles } from "../../routes/villageReach";
import { cityRowAt } from "./cityRowAt";
import { isCologne } from "./cologne";
import { cottageKeepouts } from "./cottages";
import { pavedToM, triangleSite } from "./fairTower";
import { plazaHeightAt } from "./plaza";
import { isRiverSquare } from "./riverSteps";
import { isBelowDecks } from "./severinBridge";
import { isSightPaved } from "./sightPaving";
import { mainStationSite } from "./stationSquare";

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
/** Inner and outer edge of the path along the river, as distances from the road's middle. */
const pathM = [18.8, 23.7] as const;
const behindHousesM = 1;
/** Width of the promenades, measured from the water. */
export const promenadeM = 14;

const squares = oncePer((world: WorldLayout): readonly Circle[] =>
  world.sections.flatMap(({ i }) => mainStationSite(world, i) ?? []),
);

/** Circles around villages, for which rows of houses make room on both sides of the road. */
const villages = oncePer((world: WorldLayout): readonly Circle[] => villageCircles(world, 30));

interface BesideRoad {
  d: number;
  side: Side;
  out: number;
}
/** One record for all answers, so that asking allocates nothing. */
const beside: BesideRoad = { d: 0, side: 1, out: 0 };

/**
 * Finds roughly where along the road a place lies, on which side, and how far beside it. The next call overwrites the
 * result.
 */
export function placeBesideRoad({ route, field }: WorldLayout, x: number, z: number): Readonly<BesideRoad> | undefined {
  const nearest = field.nearestIdx(x, z);
  if (nearest < 0) return undefined;
  beside.d = nearest * route.ds;
  route.pointAt(beside.d, point);
  const lat = (z - point.z) * point.dirX - (x - point.x) * point.dirZ;
  beside.side = lat < 0 ? -1 : 1;
  beside.out = Math.abs(lat);
  return beside;
}

/** Whether a place is far enough from roads and river banks to be paved. */
export const isPaveable = (
  { grid, field }: WorldLayout,
  { x, z }: Pick<RoutePoint, "x" | "z">,
  fromRoadM = 5.7,
  fromBankM = 2,
): boolean => grid.dRoadAt(x, z) >= fromRoadM && field.riverClear(x, z) >= fromBankM;

/** Whether a town has houses or paving there, where the land would have grass. */
export function isCityPaved(world: WorldLayout, x: number, z: number): boolean {
  const { def, route, field } = world;
  if (!def.city) return false;
  if (field.riverClear(x, z) < promenadeM) return true;
  const place = placeBesideRoad(world, x, z);
  if (!place) return false;
  const { d, side, out } = place;
  if (out < walkEndM) return true;
  // `d` is rounded to the route's samples. With it, grass would grow between the slabs at the ends of the squares by
  // the river.
  const exactM = d + (x - point.x) * point.dirX + (z - point.z) * point.dirZ;
  if (isCologne(world) && (isRiverSquare(exactM, side, out) || isBelowDecks(world, d, out))) return true;
  const row = cityRowAt(def.city.rows, d / route.length, side);
  if (
    row
      ? out < row.front + row.depth + behindHousesM && !isWithin(villages(world), x, z)
      : out > pathM[0] && out < pathM[1]
  )
    return true;
  const park = triangleSite(world);
  if (park && park.side === side && d > park.a && d < park.b && out < pavedToM(park, d)) return true;
  return isSquare(world, x, z) || isWithin(cottageKeepouts(world), x, z);
}

/** Whether a place lies on a square, or on the paving of a sight. */
export const isSquare = (world: WorldLayout, x: number, z: number): boolean =>
  isSightPaved(world, x, z) || plazaHeightAt(world, x, z) !== undefined || isWithin(squares(world), x, z);

/**
 * Whether a place lies in one of the circles. Asked for all grass and flowers, about hundreds of circles: `Math.hypot`
 * would take ten times as long.
 */
const isWithin = (circles: readonly Circle[], x: number, z: number): boolean =>
  circles.some((circle) => (circle.x - x) ** 2 + (circle.z - z) ** 2 < circle.r ** 2);

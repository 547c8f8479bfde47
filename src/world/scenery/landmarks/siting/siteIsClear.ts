import { feetOf, houseCircle, isClearOf, isDryAndLevel } from "../../../landscape/groundUse";
import { roadHalfWidthM } from "../../../routes/roadProfile";
import { boxAround } from "../../../space/cells";
import type { SitingContext } from "./sitingContext";

export interface Clearance {
  /** Least distance between the circle and the middle of the nearest road. */
  roadM?: number;
  /** Whether the landmark stands in the water or beside it, so that the ground needn't be dry. */
  isWet?: boolean;
}

const usualRoadM = 8.6;
const shorePoints = 12;
const aboveWaterM = 1.2;
const fromRiverM = 8;
const linkEverySamples = 10;
const housesReachM = 80;

/** Whether a circle keeps clear of roads, water, houses, turbines and other landmarks. */
export function siteIsClear(
  context: SitingContext,
  x: number,
  z: number,
  radius: number,
  { roadM = usualRoadM, isWet = false }: Clearance = {},
): boolean {
  const {
    world: { field, links, route, scenery, windGroups },
    placed,
  } = context;
  const isNear = (other: { x: number; z: number }, reachM: number) =>
    Math.hypot(other.x - x, other.z - z) < radius + reachM;

  if (context.roadDistanceAt(x, z) < radius + roadM) return false;
  if (!isWet) {
    for (let k = 0; k < shorePoints; k++) {
      const rad = (k / shorePoints) * 2 * Math.PI;
      const [px, pz] = [x + radius * Math.cos(rad), z + radius * Math.sin(rad)];
      if (!isDryAndLevel(context.world, px, pz, { aboveWaterM }, (atX, atZ) => context.fineHeightAt(atX, atZ)))
        return false;
    }
    if (field.riverClear(x, z) < radius + fromRiverM) return false;
  }
  if (
    scenery
      .landmarks()
      .some((spot) => feetOf(spot, 4).some((foot) => isNear(foot, spot.kind === "pier" ? 60 : foot.r + 6)))
  )
    return false;
  if (
    windGroups.some(
      ({ at, spread }, group) =>
        isNear(route.pointAt(route.wrap(at)), 700 + spread - radius) &&
        scenery.windmills(group).some((mill) => isNear(mill, 16)),
    )
  )
    return false;
  if (placed.some((other) => other.r > 0 && isNear(other, other.r + 8))) return false;
  for (const {
    route: { xs, zs, count },
  } of links) {
    for (let i = 0; i < count; i += linkEverySamples)
      if (Math.hypot(xs[i] - x, zs[i] - z) < radius + roadHalfWidthM + 6) return false;
  }
  return !scenery.villagesIn(boxAround(x, z, radius + housesReachM)).some(
    (village) =>
      !isClearOf(
        scenery.houses(village).map((house) => houseCircle(house, 4)),
        { x, z },
        radius,
      ),
  );
}

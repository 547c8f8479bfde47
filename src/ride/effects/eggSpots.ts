import { cityEggPoints } from "../../world/city/sites/eggs";
import type { WorldLayout } from "../../world/records";
import { isCuriosity, waterCuriosities } from "../../world/routes/landmarks";
import { noticedFrom, wishedFrom } from "../../world/scenery/eggs/noticed";
import { listRouteEggs } from "../../world/scenery/eggs/routeEggs";

/** A surprise, and where along the route riders notice it. */
export interface EggSpot {
  /** Place in the world. Sparks fly from just above it. */
  x: number;
  y: number;
  z: number;
  /** Where a surprise that moves is now. */
  now?: () => { x: number; z: number };
  /** Route distance at which it comes into the picture. */
  seenM: number;
}

type EggPoint = Pick<EggSpot, "x" | "z" | "now"> & { d: number; tallM?: number };

/**
 * How far ahead a moving surprise is noticed, as a multiple of its distance from the road: it may be anywhere around
 * its place.
 */
const movingAheadShare = 3;
/** Sparks fly from this far above a spot. */
export const sparksUpM = 2;
/**
 * Height of a landmark's spot above the ground: landmarks are as tall as houses, and often stand behind vines or
 * hedges.
 */
const landmarkSparksM = 5;
/** Distance before which nothing is noticed: the ride is still being started. */
const firstM = 20;
/** Least distance between two surprises, so that each has its own moment. */
const apartM = 30;

/** Everything along a route that riders can discover. */
export function eggSpots(world: WorldLayout): EggSpot[] {
  const { route, grid, field, scenery } = world;
  const waterKinds: readonly string[] = waterCuriosities;
  // Sparks fly above bridges and water: nobody would see them below a bridge, nor below the water in which something
  // swims.
  const groundAt = (x: number, z: number, at: number) =>
    field.riverClear(x, z) <= 0 ? route.altAt(at) : Math.max(grid.heightAt(x, z), field.waterAt(x, z) ?? -Infinity);
  const spots: EggSpot[] = [
    ...scenery
      .landmarks()
      .filter(({ kind }) => isCuriosity(kind))
      .map(({ kind, x, z, at }) =>
        noticed(
          world,
          { x, z, y: landmarkSparksM + (waterKinds.includes(kind) ? route.altAt(at) : grid.heightAt(x, z)) },
          at,
        ),
      ),
    ...[...listRouteEggs(world, () => true), ...cityEggPoints(world)].map(
      ({ d, tallM = sparksUpM, x, z, now }: EggPoint) =>
        noticed(world, { x, z, now, y: groundAt(x, z, d) + tallM - sparksUpM }, d),
    ),
  ];
  spreadOut(spots);
  return spots;
}

function noticed(world: WorldLayout, spot: Omit<EggSpot, "seenM">, atM: number): EggSpot {
  const { x, y, z, now } = spot;
  const road = world.route.pointAt(atM);
  const sight = { x, y: y + sparksUpM, z };
  const fromM = now
    ? atM - movingAheadShare * Math.hypot(x - road.x, z - road.z)
    : (noticedFrom(world, sight, atM) ?? wishedFrom(world, sight, atM));
  return { ...spot, seenM: Math.max(firstM, fromM) };
}

/** Lets a surprise be noticed earlier when it would come together with the next one. */
function spreadOut(spots: readonly EggSpot[]): void {
  let nextM = Infinity;
  for (const spot of spots.toSorted((a, b) => b.seenM - a.seenM))
    nextM = spot.seenM = Math.max(firstM, Math.min(spot.seenM, nextM - apartM));
}

import { cityEggPoints } from "../../world/city/sites/eggs";
import type { RoutePath, WorldLayout } from "../../world/records";
import { isCuriosity, waterCuriosities } from "../../world/routes/landmarks";
import { listRouteEggs } from "../../world/scenery/eggs/routeEggs";

/** A surprise, and where along the route riders notice it. */
export interface EggSpot {
  /** From just above here, sparks fly. */
  x: number;
  y: number;
  z: number;
  /** Of what moves: where it is now. */
  now?: () => { x: number; z: number };
  /** Route distance at which it comes into the picture. */
  seenM: number;
}

type EggPoint = Pick<EggSpot, "x" | "z" | "now"> & { d: number; tallM?: number };

/** How much further ahead than beside the road it stands when it is noticed. */
const aheadShare = 1.5;
/** What moves may be anywhere around there. */
const movingAheadShare = 3;
/** Sparks fly from this far above a spot. */
export const sparksUpM = 2;
/** Landmarks are as tall as houses, and often stand behind vines or hedges. */
const landmarkSparksM = 5;
/** Nobody finds anything while the ride is being started. */
const firstM = 20;
/** Between two surprises: each has its own moment. */
const apartM = 30;

/** Everything along a route that riders can discover. */
export function eggSpots(world: WorldLayout): EggSpot[] {
  const { route, grid, field, scenery } = world;
  const waterKinds: readonly string[] = waterCuriosities;
  // Below a bridge, nobody would see them.
  const groundAt = (x: number, z: number, at: number) => field.riverClear(x, z) <= 0 ? route.altAt(at) : grid.heightAt(x, z);
  const spots: EggSpot[] = [
    ...scenery.landmarks().filter(({ kind }) => isCuriosity(kind))
      .map(({ kind, x, z, at }) => ({ x, z, seenM: seenFrom(route, x, z, at), y: landmarkSparksM + (waterKinds.includes(kind) ? route.altAt(at) : grid.heightAt(x, z)) })),
    ...[...listRouteEggs(world, () => true), ...cityEggPoints(world)].map(({ d, tallM = sparksUpM, x, z, now }: EggPoint) => ({
      x, z, now, seenM: seenFrom(route, x, z, d, now && movingAheadShare), y: groundAt(x, z, d) + tallM - sparksUpM,
    })),
  ];
  spreadOut(spots);
  return spots;
}

function seenFrom(route: RoutePath, x: number, z: number, atM: number, share = aheadShare): number {
  const road = route.pointAt(atM);
  return Math.max(firstM, atM - share * Math.hypot(x - road.x, z - road.z));
}

/** Whoever would come with the next one comes earlier. */
function spreadOut(spots: readonly EggSpot[]): void {
  let nextM = Infinity;
  for (const spot of spots.toSorted((a, b) => b.seenM - a.seenM)) nextM = spot.seenM = Math.max(firstM, Math.min(spot.seenM, nextM - apartM));
}

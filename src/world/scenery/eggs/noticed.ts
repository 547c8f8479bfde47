import { seesOver } from "../../landscape/groundUse";
import { aheadM } from "../../nature/plants/placement/landmarkViews";
import type { WorldLayout } from "../../records";

export interface Sight {
  x: number;
  y: number;
  z: number;
}

/**
 * Metres ahead, for each metre beside the road, at which something is well in the picture, and still in it. Between a
 * city's houses, it shows later.
 */
const wellSeen = { country: 2, city: 1.5 } as const;
const stillSeen = 1.4;
/**
 * Where bends or hills are in the way, riders notice something from another place: metres along the road by which it is
 * moved. The first that suits is taken.
 */
const triesM = [0, 10, -10, 20, -20, 30, -30, 40, 50, 60, 70, 80] as const;
const eyeM = 1.6;
/** Height of what grows on the land: at the edge of a cliff, it hides the sea below. */
const grassM = 0.8;
/** Metres of road between two looks, and metres between two places on the line of sight. */
const [rideM, stepM] = [10, 4] as const;

/**
 * Route distance at which riders notice what they pass at `atM`. Undefined where hills, cliffs or bends keep it out of
 * their sight.
 */
export function noticedFrom(
  world: Pick<WorldLayout, "def" | "route" | "grid">,
  sight: Sight,
  atM: number,
): number | undefined {
  const wishM = wishedFrom(world, sight, atM);
  // What only shows between two rocks is gone before anybody has found it.
  const isSeen = (fromM: number) =>
    isInPicture(world, fromM, sight) && staysAboveLand(world, fromM, (fromM + atM) / 2, sight);
  const laterM = triesM.find((m) => isSeen(wishM + m));
  return laterM === undefined ? undefined : wishM + laterM;
}

/** Route distance at which riders would notice something on a straight road through a plain. */
export function wishedFrom({ def, route }: Pick<WorldLayout, "def" | "route">, { x, z }: Sight, atM: number): number {
  const road = route.pointAt(atM);
  const besideM = Math.hypot(x - road.x, z - road.z);
  // Earlier, vines and trees may stand before what is far from the road.
  return (
    atM -
    (def.city ? wellSeen.city * besideM : Math.min(wellSeen.country * besideM, Math.max(stillSeen * besideM, aheadM)))
  );
}

function isInPicture({ route }: Pick<WorldLayout, "route">, fromM: number, { x, z }: Sight): boolean {
  const eye = route.pointAt(route.wrap(fromM));
  const [toX, toZ] = [x - eye.x, z - eye.z];
  return toX * eye.dirX + toZ * eye.dirZ >= stillSeen * Math.abs(toZ * eye.dirX - toX * eye.dirZ);
}

function staysAboveLand(world: Pick<WorldLayout, "route" | "grid">, fromM: number, toM: number, sight: Sight): boolean {
  for (let m = fromM; m <= toM; m += rideM) if (!isAboveLand(world, m, sight)) return false;
  return true;
}

function isAboveLand({ route, grid }: Pick<WorldLayout, "route" | "grid">, fromM: number, sight: Sight): boolean {
  const { x, z, alt } = route.pointAt(route.wrap(fromM));
  const steps = Math.hypot(sight.x - x, sight.z - z) / stepM;
  const shares = Array.from({ length: Math.max(0, Math.ceil(steps) - 2) }, (_, k) => (k + 1) / steps);
  return seesOver((atX, atZ) => grid.heightAt(atX, atZ), { x, y: alt + eyeM, z }, sight, grassM, shares);
}

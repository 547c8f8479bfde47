import { oncePer } from "../../../core/oncePer";
import type { Steps } from "../../../core/steps";
import type { CoastProfile, RoutePath, WorldLayout } from "../../records";
import { apartAlong } from "../../routes/loopDistance";
import { beforeWater, findShore, type Shore } from "../placement/shoreline";

/** Least distance along the road from villages, sights and the summit, so that the feature has a place of its own. */
const aloneM = 600;
const farAloneM = 3000;
const shares = [0.15, 0.85] as const;
const besideM = 35;
const bendM = 250;

/** Metres along the road from the feature's place within which there may still be better ground. */
export const featureReachM = 240;
/** Metres from the road beyond which things look small. */
export const visibleM = 60;

const features = new WeakMap<WorldLayout, number>();

/**
 * Finds where a region shows the one thing that a world is remembered by: on a straight and lonely stretch with the
 * right ground.
 */
export function* themeFeatureDistance(world: WorldLayout): Steps<number> {
  const {
    route,
    sections,
    def: { villages },
    scenery,
  } = world;
  const known = features.get(world);
  if (known !== undefined) return known;
  const others = [
    ...villages.map(({ at }) => at * route.length),
    ...scenery.landmarks().map(({ at }) => at),
    summitDistance(route),
  ];
  let best = { atM: route.length / 2, score: -Infinity };
  for (const { a, b } of sections) {
    const atM = (a + b) / 2;
    const awayM = Math.min(...others.map((other) => apartAlong(route, other, atM)));
    if (atM < shares[0] * route.length || atM > shares[1] * route.length || awayM < aloneM) continue;
    const score = Math.min(awayM, farAloneM) / farAloneM - turnAt(route, atM);
    if (score > best.score && (yield* isSuited(world, atM))) best = { atM, score };
    yield;
  }
  features.set(world, best.atM);
  return best.atM;
}

/** The highest point of a route. */
export const summitDistance = oncePer((route: RoutePath): number => {
  let summit = { d: 0, alt: -Infinity };
  for (let d = 0; d < route.length; d += 20) {
    const { alt } = route.pointAt(d);
    if (alt > summit.alt) summit = { d, alt };
  }
  return summit.d;
});

/** How far the road's heading changes around a place, in radians. */
function turnAt(route: RoutePath, atM: number): number {
  const [from, to] = [route.pointAt(route.wrap(atM - bendM)), route.pointAt(route.wrap(atM + bendM))];
  return Math.abs(Math.atan2(from.dirX * to.dirZ - from.dirZ * to.dirX, from.dirX * to.dirX + from.dirZ * to.dirZ));
}

/** Whether there is level and dry ground on at least one side of the road; at a coast, a beach. */
function* isSuited(world: WorldLayout, atM: number): Steps<boolean> {
  const {
    route,
    grid,
    field,
    coast,
    theme: { id },
  } = world;
  if (coast) return yield* hasWideBeach(world, coast, atM);
  const { x, z, dirX, dirZ } = route.pointAt(atM);
  return [-besideM, besideM].some((lateralM) => {
    const [atX, atZ] = [x - dirZ * lateralM, z + dirX * lateralM];
    return field.waterAt(atX, atZ) === undefined && grid.slopeAt(atX, atZ) < (id === "alpine" ? 0.2 : 0.1);
  });
}

/** Height above the sea up to which roads have a beach beside them. Higher ones run along cliffs. */
const beachRoadM = 15;
const beachAlongM = [-11, 0, 11] as const;
const beachBackM = [5, 11] as const;
const levelSandM = 0.9;

/** Whether something long can lie on level sand near `atM`. */
function* hasWideBeach(world: WorldLayout, { side, level }: CoastProfile, atM: number): Steps<boolean> {
  if (world.route.pointAt(atM).alt > level + beachRoadM) return false;
  const isSand = (shore: Shore, backM: number, alongM: number) => {
    const aboveM = world.grid.heightAt(...beforeWater(shore, backM, alongM)) - shore.levelM;
    return aboveM > 0 && aboveM < levelSandM;
  };
  for (let awayM = -featureReachM; awayM <= featureReachM; awayM += 24) {
    yield;
    const shore = findShore(world, atM + awayM, side);
    if (
      shore &&
      shore.roadM < visibleM &&
      beachAlongM.every((alongM) => beachBackM.every((backM) => isSand(shore, backM, alongM)))
    )
      return true;
  }
  return false;
}

import type { Steps } from "../../../core/steps";
import type { RoutePath, WorldLayout } from "../../records";
import { loopDistance } from "../../routes/loopDistance";

/** So far from villages, sights and the summit it has a place of its own. */
const aloneM = 600;
const farAloneM = 3000;
const shares = [0.15, 0.85] as const;
const besideM = 35;
const bendM = 250;

const features = new WeakMap<WorldLayout, number>();

/** Where a region shows the one thing that a world is remembered by: on a straight and lonely stretch with the right ground. */
export function* themeFeatureDistance(world: WorldLayout): Steps<number> {
  const { route, sections, def: { villages }, scenery } = world;
  const known = features.get(world);
  if (known !== undefined) return known;
  const others = [...villages.map(({ at }) => at * route.length), ...scenery.landmarks().map(({ at }) => at), summitDistance(route)];
  let best = { atM: route.length / 2, score: -Infinity };
  for (const { a, b } of sections) {
    const atM = (a + b) / 2;
    const awayM = Math.min(...others.map((other) => loopDistance(other, atM, route.length)));
    if (atM < shares[0] * route.length || atM > shares[1] * route.length || awayM < aloneM) continue;
    const score = Math.min(awayM, farAloneM) / farAloneM - turnAt(route, atM);
    if (score > best.score && isSuited(world, atM)) best = { atM, score };
    yield;
  }
  features.set(world, best.atM);
  return best.atM;
}

const summits = new WeakMap<RoutePath, number>();

/** The highest point of a route. */
export function summitDistance(route: RoutePath): number {
  const known = summits.get(route);
  if (known !== undefined) return known;
  let summit = { d: 0, alt: -Infinity };
  for (let d = 0; d < route.length; d += 20) {
    const { alt } = route.pointAt(d);
    if (alt > summit.alt) summit = { d, alt };
  }
  summits.set(route, summit.d);
  return summit.d;
}

/** How far the road's heading changes, in radians. */
function turnAt(route: RoutePath, atM: number): number {
  const [from, to] = [route.pointAt(route.wrap(atM - bendM)), route.pointAt(route.wrap(atM + bendM))];
  return Math.abs(Math.atan2(from.dirX * to.dirZ - from.dirZ * to.dirX, from.dirX * to.dirX + from.dirZ * to.dirZ));
}

/** Level and dry ground on one side at least. */
function isSuited({ route, grid, field, theme: { id } }: WorldLayout, atM: number): boolean {
  const { x, z, dirX, dirZ } = route.pointAt(atM);
  return [-besideM, besideM].some((lateralM) => {
    const [atX, atZ] = [x - dirZ * lateralM, z + dirX * lateralM];
    return field.waterAt(atX, atZ) === undefined && grid.slopeAt(atX, atZ) < (id === "alpine" ? 0.2 : 0.1);
  });
}

import { houseCircle } from "../../landscape/groundUse";
import type { Side, Span, VillageHouse, WorldLayout } from "../../records";
import { countedOn } from "../../routes/loopDistance";
import { routePlace } from "../../routes/routePlace";
import { hash3 } from "../../space/random";
import { houseExtent } from "./houseExtent";
import type { Lane } from "./lanes";
import { isOpenRoadside } from "./openRoadside";

/** The ground between the road and a row of houses, enclosed by walls and fences. */
export interface StreetYard {
  /** Its ends along the road, counted on from the village's middle: on a loop it may begin before the route does. */
  a: number;
  b: number;
  side: Side;
  /** The yard's houses, in the order in which one passes them. */
  houses: readonly VillageHouse[];
  /** Parts of the road along which each house has a wall or a fence before it: neighbours don't agree about that. */
  fronts: readonly Front[];
}

export interface Front {
  a: number;
  b: number;
  border: "wall" | "fence";
}

/**
 * Largest distance from the road's middle to the front of a house with a yard. Whoever lives further away has a garden
 * of their own.
 */
const farthestM = 15;
/**
 * Metres that a yard reaches on beside its first house and its last one. Cottages at a city's edge stand in wide
 * gardens, far from the road.
 */
const besideM = { village: 2.6, city: 12 };
/** Houses whose gardens are less than this apart share a yard. */
const betweenM = 10;
const shares = { wall: 0.5, fence: 0.22 };
/** Half of a gate's width, and of the way to a house behind the others, with room for its edge. */
export const gateHalfM = 1.56;
const wayHalfM = 1.9;

/** A house and its part of the street. Without a `border`, it has only a lawn before it. */
interface Home extends Pick<StreetYard, "a" | "b" | "side"> {
  house: VillageHouse;
  border: Front["border"] | undefined;
}

/** A place that no yard reaches across: the middle of somebody's way, or of what lies between a yard and a lawn. */
interface Limit {
  atM: number;
  halfM: number;
}

/** Returns the yards along a village's street, those on the left first. */
export function streetYards(
  world: WorldLayout,
  village: number,
  houses: readonly VillageHouse[],
  lanes: readonly Lane[],
): StreetYard[] {
  const { def, route } = world;
  const centreM = def.villages[village].at * route.length;
  const gardenM = besideM[def.city ? "city" : "village"];
  const isOpen = (atM: number, side: Side) => def.city !== undefined || isOpenRoadside(world, route.wrap(atM), side);
  return ([-1, 1] as const).flatMap((side) => {
    const ways = lanes
      .filter((lane) => lane.side === side)
      .map(({ house, atM }) => ({ house, atM: countedOn(route, atM, centreM) }));
    const homes = houses
      .flatMap((house) => homeAt(world, house, centreM, ways) ?? [])
      .filter((home) => home.side === side)
      .toSorted((one, other) => one.a - other.a);
    const limits: Limit[] = [
      ...ways
        .filter(({ house }) => !homes.some((home) => home.house === house && home.border))
        .map(({ atM }) => ({ atM, halfM: wayHalfM })),
      ...homes
        .slice(1)
        .flatMap((home, i) =>
          !home.border === !homes[i].border ? [] : [{ atM: (homes[i].b + home.a) / 2, halfM: 0 }],
        ),
    ];
    const yards: StreetYard[] = [];
    for (const { house, border, ...home } of homes) {
      if (!border) continue;
      const middleM = (home.a + home.b) / 2;
      // Beside a race, a bridge or a fork, a yard ends at its house.
      const [beforeM, behindM] = [home.a - gardenM, home.b + gardenM].map((atM) => (isOpen(atM, side) ? gardenM : 0));
      const a = Math.max(
        home.a - beforeM,
        ...limits.filter(({ atM }) => atM < middleM).map(({ atM, halfM }) => Math.min(home.a, atM + halfM)),
      );
      const b = Math.min(
        home.b + behindM,
        ...limits.filter(({ atM }) => atM >= middleM).map(({ atM, halfM }) => Math.max(home.b, atM - halfM)),
      );
      const yard = { a, b, side, houses: [house], fronts: [{ a, b, border }] };
      const last = yards.at(-1);
      const isApart = !last || a - last.b >= betweenM || limits.some(({ atM }) => last.b <= atM && atM <= a);
      if (isApart) yards.push(yard);
      else
        yards[yards.length - 1] = {
          ...last,
          b: Math.max(last.b, b),
          houses: [...last.houses, house],
          fronts: besideEachOther(last.fronts, yard.fronts[0]),
        };
    }
    return yards;
  });
}

/** How much of the street a house and its gate take. Undefined for houses that stand too far from the road. */
function homeAt(
  world: WorldLayout,
  house: VillageHouse,
  centreM: number,
  ways: readonly Pick<Lane, "house" | "atM">[],
): Home | undefined {
  const { route, def } = world;
  const place = routePlace(world, house.x, house.z);
  if (!place) return undefined;
  // Houses of the landscape stand at any angle.
  const { alongM, deepM } = houseExtent(world, house, place.d);
  const [halfM, halfDeepM] =
    house.origin === "street" ? [alongM / 2, deepM / 2] : [houseCircle(house, 0, 0.5).r, houseCircle(house, 0, 0.5).r];
  if (!def.city && Math.abs(place.lat) - halfDeepM > farthestM) return undefined;
  const atM = countedOn(route, place.d, centreM);
  const side = place.lat < 0 ? -1 : 1;
  if (def.city) return { house, side, a: atM - halfM, b: atM + halfM, border: "wall" };
  const gateM = ways.find((way) => way.house === house)?.atM ?? Infinity;
  // Nobody encloses a neighbour's way.
  const isPrivate =
    Math.abs(gateM - atM) < halfM + gateHalfM &&
    !ways.some((way) => way.house !== house && Math.abs(way.atM - atM) < halfM);
  const [a, b] = isPrivate
    ? [Math.min(atM - halfM, gateM - gateHalfM), Math.max(atM + halfM, gateM + gateHalfM)]
    : [atM - halfM, atM + halfM];
  const hasYard = isPrivate && [a, atM, b].every((m) => isOpenRoadside(world, route.wrap(m), side));
  return { house, side, a, b, border: hasYard ? borderOf(house) : undefined };
}

function borderOf({ x, z }: VillageHouse): Front["border"] | undefined {
  const draw = hash3(Math.round(4 * x), Math.round(4 * z), 29);
  return draw < shares.wall ? "wall" : draw < shares.wall + shares.fence ? "fence" : undefined;
}

/** Adds a front to a yard's others. Neighbouring fronts meet halfway between two houses. */
function besideEachOther(fronts: readonly Front[], next: Front): Front[] {
  const last = fronts.at(-1)!;
  const middleM = (last.b + next.a) / 2;
  return [...fronts.slice(0, -1), { ...last, b: middleM }, { ...next, a: middleM, b: Math.max(next.b, last.b) }];
}

/** Returns the parts of the road along which walls may stand. */
export function walledSpans(fronts: readonly Front[]): Span[] {
  const spans: Span[] = [];
  for (const { a, b, border } of fronts) {
    if (border !== "wall") continue;
    const last = spans.at(-1);
    if (last?.[1] === a) spans[spans.length - 1] = [last[0], b];
    else spans.push([a, b]);
  }
  return spans;
}

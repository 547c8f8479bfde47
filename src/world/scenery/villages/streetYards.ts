import { houseCircle } from "../../landscape/groundUse";
import type { Side, Span, VillageHouse, WorldLayout } from "../../records";
import { routePlace } from "../../routes/routePlace";
import { hash3 } from "../../space/random";
import { houseExtent } from "./houseExtent";

/** The ground between the road and a row of houses, enclosed by walls and fences. */
export interface StreetYard {
  /** Its ends along the road, counted on from the village's middle: on a loop it may begin before the route does. */
  a: number;
  b: number;
  side: Side;
  /** In the order in which one passes them. */
  houses: readonly VillageHouse[];
  /** Along which of the road each house has a wall, a fence or nothing before it: neighbours don't agree about that. */
  fronts: readonly Front[];
}

export interface Front { a: number; b: number; border: "wall" | "fence" | "none" }

/** From the road's middle to a front. Whoever lives further away has a garden of their own. */
const farthestM = 15;
/** Beside the first house and the last one. Cottages at a city's edge stand in wide gardens, far from the road. */
const besideM = { village: 2.6, city: 12 };
/** Houses whose gardens are no further apart share a yard. */
const betweenM = 10;
const shares = { wall: 0.5, fence: 0.22 };

/** Those along a village's street, on the left first. */
export function streetYards(world: WorldLayout, village: number, houses: readonly VillageHouse[]): StreetYard[] {
  const { route, def } = world;
  const centreM = def.villages[village].at * route.length;
  const gardenM = besideM[def.city ? "city" : "village"];
  const yards: StreetYard[] = [];
  for (const house of houses) {
    const place = routePlace(world, house.x, house.z);
    if (!place) continue;
    // Houses of the landscape stand at any angle.
    const { alongM, deepM } = houseExtent(world, house, place.d);
    const [halfM, halfDeepM] = house.origin === "street" ? [alongM / 2, deepM / 2] : [houseCircle(house, 0, 0.5).r, houseCircle(house, 0, 0.5).r];
    if (!def.city && Math.abs(place.lat) - halfDeepM > farthestM) continue;
    const atM = route.loop ? place.d + Math.round((centreM - place.d) / route.length) * route.length : place.d;
    const [a, b] = [atM - halfM - gardenM, atM + halfM + gardenM];
    yards.push({ a, b, side: place.lat < 0 ? -1 : 1, houses: [house], fronts: [{ a, b, border: def.city ? "wall" : borderOf(house) }] });
  }
  const joined: StreetYard[] = [];
  for (const yard of yards.toSorted((one, other) => one.side - other.side || one.a - other.a)) {
    const last = joined.at(-1);
    if (last?.side === yard.side && yard.a - last.b < betweenM) joined[joined.length - 1] = { ...last, b: Math.max(last.b, yard.b), houses: [...last.houses, ...yard.houses], fronts: besideEachOther(last.fronts, yard.fronts[0]) };
    else joined.push(yard);
  }
  return joined;
}

function borderOf({ x, z }: VillageHouse): Front["border"] {
  const draw = hash3(Math.round(4 * x), Math.round(4 * z), 29);
  return draw < shares.wall ? "wall" : draw < shares.wall + shares.fence ? "fence" : "none";
}

/** They meet halfway between two houses. */
function besideEachOther(fronts: readonly Front[], next: Front): Front[] {
  const last = fronts.at(-1)!;
  const middleM = (last.b + next.a) / 2;
  return [...fronts.slice(0, -1), { ...last, b: middleM }, { ...next, a: middleM, b: Math.max(next.b, last.b) }];
}

/** Along which of the road walls may stand. */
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

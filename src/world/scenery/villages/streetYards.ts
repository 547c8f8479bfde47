import { houseCircle } from "../../landscape/groundUse";
import type { Side, VillageHouse, WorldLayout } from "../../records";
import { routePlace } from "../../routes/routePlace";

/** The ground between the road and a row of houses, enclosed by walls and fences. */
export interface StreetYard {
  /** Its ends along the road, counted on from the village's middle: on a loop it may begin before the route does. */
  a: number;
  b: number;
  side: Side;
  /** In the order in which one passes them. */
  houses: readonly VillageHouse[];
}

/** From the road's middle to a front. Whoever lives further away has a garden of their own. */
const farthestM = 15;
/** Beside the first house and the last one. Cottages at a city's edge stand in wide gardens, far from the road. */
const besideM = { village: 2.6, city: 12 };
/** Houses whose gardens are no further apart share a yard. */
const betweenM = 10;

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
    const halfM = house.origin === "street" ? house.w / 2 : houseCircle(house, 0, 0.5).r;
    if (!def.city && Math.abs(place.lat) - halfM > farthestM) continue;
    const atM = route.loop ? place.d + Math.round((centreM - place.d) / route.length) * route.length : place.d;
    yards.push({ a: atM - halfM - gardenM, b: atM + halfM + gardenM, side: place.lat < 0 ? -1 : 1, houses: [house] });
  }
  const joined: StreetYard[] = [];
  for (const yard of yards.toSorted((one, other) => one.side - other.side || one.a - other.a)) {
    const last = joined.at(-1);
    if (last?.side === yard.side && yard.a - last.b < betweenM) joined[joined.length - 1] = { ...last, b: Math.max(last.b, yard.b), houses: [...last.houses, ...yard.houses] };
    else joined.push(yard);
  }
  return joined;
}

import type { WorldLayout, WorldSection } from "../../records";
import { apartAlong } from "../../routes/loopDistance";
import { streetEndM, villageStreetM } from "../../routes/villageReach";

/**
 * Tells where the road belongs to a village that another section builds. Where two villages meet, each has the half
 * that is nearer to it.
 */
export function foreignStreets(
  { def, route }: Pick<WorldLayout, "def" | "route">,
  { a, b, villages }: Pick<WorldSection, "a" | "b" | "villages">,
): (d: number) => boolean {
  const farM = (one: number, other: number) => apartAlong(route, one, other);
  const streets = def.villages
    .map((village, i) => ({
      centre: village.at * route.length,
      reachM: villageStreetM(village) + streetEndM,
      isOwn: villages.includes(i),
    }))
    .filter(({ centre, reachM, isOwn }) => isOwn || farM(centre, (a + b) / 2) < (b - a) / 2 + 2 * reachM);
  if (streets.every(({ isOwn }) => isOwn)) return () => false;
  return (d) => {
    const here = streets
      .filter(({ centre, reachM }) => farM(centre, d) < reachM)
      .toSorted((one, other) => farM(one.centre, d) - farM(other.centre, d));
    return here.length > 0 && !here[0].isOwn;
  };
}

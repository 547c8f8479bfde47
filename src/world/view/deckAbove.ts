import type { RoutePoint, WorldLayout } from "../records";

const reachM = 6.1;
const deckM = 0.8;

/** The underside of the lowest road above a place, infinite where there is none. */
export function deckAbove({ index }: Pick<WorldLayout, "index">, place: Pick<RoutePoint, "x" | "z">, y: number): number {
  return index.lowestAbove(place, reachM, y + deckM) - deckM;
}

import type { WorldLayout } from "../records";

const reachM = 6.1;
const deckM = 0.8;

/** The underside of the lowest road above a place, infinite where there is none. */
export function deckAbove({ index }: Pick<WorldLayout, "index">, x: number, z: number, y: number): number {
  return index.lowestAbove(x, z, reachM, y + deckM) - deckM;
}

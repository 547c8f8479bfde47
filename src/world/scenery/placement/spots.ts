import { pickByWeight } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import { apartAlong } from "../../routes/loopDistance";
import type { CatalogEntry } from "../catalog/catalogEntry";
import { type PlacementGroup, placementGroups } from "../catalog/placementGroups";
import type { SectionPlacer } from "./sectionPlacer";

const levelM = 0.45;

/** Returns the models of a placement group that the world has loaded. */
export function loadedEntries({ world: { theme }, shelf }: SectionPlacer, group: PlacementGroup): CatalogEntry[] {
  return (placementGroups(theme.id).get(group) ?? []).filter(({ name }) => shelf.has(name));
}

/** Picks one of the entries, the heavier the more often. Undefined for an empty list. */
export const pickEntry = (entries: readonly CatalogEntry[], random: () => number): CatalogEntry | undefined =>
  pickByWeight(entries, ({ weight = 1 }) => weight, random);

export const sideBy = (chance: number): -1 | 1 => (chance < 0.5 ? -1 : 1);

/** A random place beside the road. */
export interface Spot {
  /** Route distance. */
  atM: number;
  side: -1 | 1;
  x: number;
  z: number;
}

export interface Search {
  wanted: number;
  /** How many places are looked at for each thing. */
  tries: number;
  /** Metres from the road's middle. */
  lateralM: readonly [nearest: number, farthest: number];
  random: () => number;
}

/** Tries random places beside the section until `wanted` of them are taken, or the tries are used up. */
export function* searchSpots(
  placer: SectionPlacer,
  { wanted, tries, lateralM: [nearest, farthest], random }: Search,
  take: (spot: Spot) => boolean,
): Steps {
  const {
    section: { a, b },
  } = placer;
  for (let left = tries * wanted, taken = 0; taken < wanted && left > 0; left--) {
    const atM = a + random() * (b - a);
    const side = sideBy(random());
    const [x, z] = placer.ground.side(atM, side * (nearest + random() * (farthest - nearest)));
    if (isOwnGround(placer, x, z) && take({ atM, side, x, z })) taken++;
    yield;
  }
}

/** Whether a building with the radius `r` can stand at a place without being deep in the ground on one side. */
export function isLevel(placer: SectionPlacer, x: number, z: number, r: number): boolean {
  return placer.groundAt(x, z) - placer.lowGround(x, z, r) < levelM;
}

/** Whether a place lies more than `leastM` along the road from the middle of each village. */
export function isFarFromVillages({ world: { def, route } }: SectionPlacer, atM: number, leastM: number): boolean {
  return def.villages.every(({ at }) => apartAlong(route, at * route.length, atM) > leastM);
}

/**
 * Whether a place belongs to this section. Where the road bends, another section may be nearer, and only that one knows
 * what stands there.
 */
export function isOwnGround(
  { section: { a, b }, world: { field, route } }: SectionPlacer,
  x: number,
  z: number,
): boolean {
  const nearestM = field.nearestIdx(x, z) * route.ds;
  return nearestM >= a && nearestM < b;
}

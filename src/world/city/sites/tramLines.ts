import type { Steps } from "../../../core/steps";
import type { CityBlock, Side, WorldLayout, WorldSection } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { isClearOf } from "../../landscape/groundUse";
import { sectionIndexAt } from "../../landscape/worldSections";
import { cityRowAt } from "./cityRowAt";

/** A straight stretch of road with two tracks beside it. Distances along the route. */
export interface TramStretch {
  side: Side;
  d0: number;
  d1: number;
  /** Its stop, near the middle. A house leaves room for the shelter. */
  stopAt: number;
}

const shortestM = 420;
const fromEndsM = 40;
const fromBridgesM = 60;
const stepM = 10;
/** Distances from the road's middle at which the ground is checked: kerb, farther track, and behind the track bed. */
const lateralsM = [6.1, 10.6, 13.2];

/** Tram lines found so far, by section; null where there is none. */
const knownLines = new WeakMap<WorldLayout, Map<number, TramStretch | null>>();

/** Works out once whether a section has a tram line. Until then it has none. */
export function* ensureTramLines(world: WorldLayout, section: number): Steps {
  const lines = knownLines.get(world) ?? new Map<number, TramStretch | null>();
  knownLines.set(world, lines);
  if (!lines.has(section)) lines.set(section, yield* findTramStretch(world, world.sections[section]));
}

export const isTramLineKnown = (world: WorldLayout, section: number): boolean =>
  knownLines.get(world)?.has(section) ?? false;

export function tramStretchOf(world: WorldLayout, section: number): TramStretch | null {
  return knownLines.get(world)?.get(section) ?? null;
}

/** Tram lines of the section at a route distance, and of its two neighbours. */
export function tramLinesNear(world: WorldLayout, distanceM: number): TramStretch[] {
  const here = sectionIndexAt(world, distanceM);
  return [here - 1, here, here + 1].flatMap((section) => tramStretchOf(world, section) ?? []);
}

export function onTramLine(
  stretches: readonly Omit<TramStretch, "stopAt">[],
  distanceM: number,
  side: Side,
  marginM = 0,
): boolean {
  return stretches.some((line) => line.side === side && line.d0 - marginM < distanceM && distanceM < line.d1 + marginM);
}

/**
 * Finds the longest stretch with room for a tram, on the left where both sides are equal. At most every second section
 * has one, and so a stop.
 */
function* findTramStretch(world: WorldLayout, { i, a, b }: WorldSection): Steps<TramStretch | null> {
  if (!world.def.city || i % 2 === 1) return null;
  yield* world.scenery.cityBlockSteps();
  const bridges = world.bridges.spansIn(a - 100, b + 100);
  const isBridge = (d: number) => bridges.some(([from, to]) => from - fromBridgesM < d && d < to + fromBridgesM);
  let best: TramStretch | null = null;
  for (const side of [-1, 1] as const) {
    let d0: number | undefined;
    for (let d = a + fromEndsM; ; d += stepM) {
      const isEnd = d >= b - fromEndsM;
      if (!isEnd && !isBridge(d) && hasRoom(world, d, side)) {
        d0 ??= d;
      } else if (d0 !== undefined) {
        const d1 = Math.min(d, b - fromEndsM);
        const line: TramStretch = { side, d0, d1, stopAt: findStop(world, side, (d0 + d1) / 2) };
        if (lengthOf(line) >= shortestM && (!best || lengthOf(line) > lengthOf(best))) best = line;
        d0 = undefined;
      }
      if (isEnd) break;
      yield;
    }
  }
  return best;
}

/**
 * Returns the route distance of the house nearest to `middle`, or `middle` if there is none. That house isn't built,
 * which makes room for the stop.
 */
function findStop({ scenery }: WorldLayout, side: Side, middle: number): number {
  const away = (at: number) => Math.abs(at - middle);
  const houses = scenery.cityBlocksIn(middle - 60, middle + 60).filter((block) => block.side === side);
  return houses.toSorted((p, q) => away(p.at) - away(q.at))[0]?.at ?? middle;
}

/** Whether a house would stand in a tram's shelter. */
export function isAtTramStop(world: WorldLayout, { at, side }: Pick<CityBlock, "at" | "side">): boolean {
  return tramLinesNear(world, at).some((line) => line.side === side && line.stopAt === at);
}

function lengthOf({ d0, d1 }: TramStretch): number {
  return d1 - d0;
}

/**
 * Whether a tram fits beside the road: the road is straight, runs before a row of blocks, and nothing else is in the
 * way.
 */
function hasRoom({ def, route, grid, field, scenery }: WorldLayout, d: number, side: Side): boolean {
  if (cityRowAt(def.city?.rows ?? [], d / route.length, side)?.style !== "block") return false;
  const here = route.pointAt(d);
  const ahead = route.pointAt(Math.min(route.length, d + 30));
  if (here.dirX * ahead.dirX + here.dirZ * ahead.dirZ <= 0.9995) return false;
  return lateralsM.every((lateralM) => {
    const { x, z } = besideRoute(route, d, side * lateralM);
    return (
      grid.dRoadAt(x, z) >= lateralM - 0.8 &&
      field.riverClear(x, z) >= 8 &&
      isClearOf(
        scenery.citySites().filter(({ r }) => r > 0),
        { x, z },
        6,
      )
    );
  });
}

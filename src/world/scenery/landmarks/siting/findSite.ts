import type { Steps } from "../../../../core/steps";
import type { Side } from "../../../records";
import { type Clearance, siteIsClear } from "./siteIsClear";
import type { SitingContext } from "./sitingContext";

/** Where to look for a site, and how good one is. */
export interface SiteArea {
  /** Route distances between which sites are tried. */
  from: number;
  to: number;
  step: number;
  /** Sides of the road to try. The first one wins where both are as good. */
  sides: readonly Side[];
  /** Metres from the road's middle, ascending. */
  lats: readonly number[];
  /** How good a place is; undefined where nothing can stand. */
  score: (x: number, z: number, d: number, lat: number) => number | undefined;
}

export interface SiteCandidate {
  x: number;
  z: number;
  d: number;
  /** Metres beside the road, positive to the right. */
  lat: number;
  score: number;
}

interface Found extends SiteCandidate {
  area: SiteArea;
  side: Side;
  latAt: number;
}

/** Tolerance for the small errors that distances gather when they are counted in steps. */
const tiny = 1e-9;
const mostRefined = 3;

export const evenly = (from: number, to: number, step: number): number[] =>
  Array.from({ length: Math.floor((to - from) / step + tiny) + 1 }, (_, k) => from + k * step);

/** Finds the best clear site: first in wide steps, then around the three best of those. */
export function* findSite(
  context: SitingContext,
  areas: readonly SiteArea[],
  radius: number,
  clearance: Clearance = {},
): Steps<SiteCandidate | undefined> {
  const isClear = ({ x, z }: SiteCandidate) => siteIsClear(context, x, z, radius, clearance);
  const coarse: Found[] = [];
  for (const area of areas) {
    const last = area.lats.length - 1;
    const latsAt = area.lats.flatMap((_, i) => (i % 2 === 0 || i === last ? [i] : []));
    coarse.push(...(yield* scored(context, area, evenly(area.from, area.to, 2 * area.step), area.sides, latsAt)));
  }

  let best: SiteCandidate | undefined;
  let refined = 0;
  for (const candidate of bestFirst(coarse)) {
    if (refined === mostRefined) break;
    yield;
    if (!isClear(candidate)) continue;
    refined++;
    const { area, d, side, latAt } = candidate;
    const distances = [d - area.step, d, d + area.step].filter(
      (near) => near >= area.from - tiny && near <= area.to + tiny,
    );
    const latsAt = [latAt - 1, latAt, latAt + 1].filter((i) => i in area.lats);
    for (const fine of bestFirst(yield* scored(context, area, distances, [side], latsAt))) {
      if (best && fine.score <= best.score) break;
      yield;
      if (!isClear(fine)) continue;
      best = fine;
      break;
    }
  }
  return best && { ...best, d: context.world.route.wrap(best.d) };
}

function* scored(
  context: SitingContext,
  area: SiteArea,
  distances: readonly number[],
  sides: readonly Side[],
  latsAt: readonly number[],
): Steps<Found[]> {
  const found: Found[] = [];
  for (const d of distances) {
    for (const side of sides) {
      for (const latAt of latsAt) {
        const lat = side * area.lats[latAt];
        const { x, z } = context.sitePoint(d, lat);
        const score = area.score(x, z, d, lat);
        if (score !== undefined) found.push({ x, z, d, lat, score, area, side, latAt });
      }
      yield;
    }
  }
  return found;
}

/** Sorts sites from best to worst. Equally good ones keep their order. */
const bestFirst = (candidates: readonly Found[]): Found[] =>
  candidates.toSorted((one, other) => other.score - one.score);

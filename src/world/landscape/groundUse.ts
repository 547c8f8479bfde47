import { lerp } from "../../core/easing";
import type { Circle, LandmarkSpot, LayoutInput, Place, TerrainField } from "../records";
import { roadHalfWidthM, roadProfileHeight } from "../routes/roadProfile";
import type { HeightAt } from "./buildSite";

type Spot = Pick<Circle, "x" | "z">;
type Ground = Pick<LayoutInput, "field" | "grid">;

/**
 * Circles of ground that a landmark takes. A power line has feet with the radius `mastM`, and takes nothing between
 * them.
 */
export function feetOf({ kind, masts, x, z, r }: LandmarkSpot, mastM = r): Circle[] {
  return kind === "pylons" ? masts.map((mast) => ({ x: mast.x, z: mast.z, r: mastM })) : [{ x, z, r }];
}

/**
 * Circle of ground that a house takes however it is turned, with `marginM` around it. `share` is the radius as a share
 * of its longer side.
 */
export function houseCircle({ x, z, w, d }: Spot & { w: number; d: number }, marginM: number, share = 0.75): Circle {
  return { x, z, r: share * Math.max(w, d) + marginM };
}

/** Whether something with the radius `r` stands outside of all these circles. */
export const isClearOf = (taken: readonly Circle[], { x, z }: Spot, r: number): boolean =>
  taken.every((circle) => Math.hypot(circle.x - x, circle.z - z) >= circle.r + r);

interface GroundLimits {
  /** Least height above lake, pond or sea. */
  aboveWaterM: number;
  /** Steepest slope, in metres up for each metre on. */
  steepest?: number;
}

/**
 * Whether ground is dry and not too steep. `heightAt` is for those who know the ground better than the grid, which has
 * no verges.
 */
export function isDryAndLevel(
  { field, grid }: Ground,
  x: number,
  z: number,
  { aboveWaterM, steepest }: GroundLimits,
  heightAt: HeightAt = (atX, atZ) => grid.heightAt(atX, atZ),
): boolean {
  if (steepest !== undefined && grid.slopeAt(x, z) > steepest) return false;
  const level = field.waterAt(x, z);
  return level === undefined || heightAt(x, z) >= level + aboveWaterM;
}

/** A place, and one on each of its four sides. */
export const around = (x: number, z: number, awayM: number): Place[] => [
  [x, z],
  [x + awayM, z],
  [x - awayM, z],
  [x, z + awayM],
  [x, z - awayM],
];

/** Height of the lowest of several places. Undefined where they differ by more than `unevenM`. */
export function evenGround({ grid }: Ground, places: readonly Place[], unevenM: number): number | undefined {
  const heights = places.map((place) => grid.heightAt(...place));
  const lowest = Math.min(...heights);
  return Math.max(...heights) - lowest > unevenM ? undefined : lowest;
}

/**
 * Altitude of the water at a place. Undefined unless it is `deepM` deep there, and `aroundM` away on all four sides.
 */
export function deepWaterAt(
  { field, grid }: Ground,
  x: number,
  z: number,
  deepM: number,
  aroundM = 0,
): number | undefined {
  const level = field.waterAt(x, z);
  if (level === undefined || grid.heightAt(x, z) > level - deepM) return undefined;
  return aroundM === 0 || around(x, z, aroundM).every((place) => grid.heightAt(...place) <= level - deepM)
    ? level
    : undefined;
}

/**
 * Distances from a road's middle: up to the first, the road with its shoulder covers another one that joins it; beyond
 * the second, nobody asks for its surface.
 */
const [coversM, lookM] = [roadHalfWidthM + 2, 8];

/**
 * Finds the surface of the nearest road, which goes on level beyond its edge, and how far its middle is. Where two
 * roads join, the higher one covers the other.
 */
export function roadTopAt({ roads }: Pick<TerrainField, "roads">, x: number, z: number): { awayM: number; y: number } {
  const top = { awayM: Infinity, y: -Infinity };
  for (const { route, index } of roads) {
    const hit = index.nearest(x, z, lookM);
    if (!hit) continue;
    const y = route.altAt((hit.i + hit.t) * route.ds) + roadProfileHeight(Math.min(hit.d, roadHalfWidthM));
    if (hit.d <= coversM && top.awayM <= coversM ? y > top.y : hit.d < top.awayM) top.y = y;
    top.awayM = Math.min(top.awayM, hit.d);
  }
  return top;
}

type Point = Spot & { y: number };

/**
 * Whether no land hides one place from another, with grass of height `grassM` on it. Looks only at the given shares of
 * the way.
 */
export function seesOver(
  heightAt: HeightAt,
  from: Point,
  to: Point,
  grassM: number,
  shares: readonly number[],
): boolean {
  return shares.every(
    (share) => heightAt(lerp(from.x, to.x, share), lerp(from.z, to.z, share)) + grassM < lerp(from.y, to.y, share),
  );
}

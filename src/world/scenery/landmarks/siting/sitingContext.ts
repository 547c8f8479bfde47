import type { RoutePoint, Side, WorldLayout } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import type { PlacedLandmark } from "./placedLandmark";

export interface GroundHeights {
  lo: number;
  hi: number;
  mid: number;
}

/** Order in which land is sampled in eight directions: opposite points come early, as they differ most on a slope. */
const evenFirst = [0, 2, 4, 6, 1, 3, 5, 7];
const eighthRad = Math.PI / 4;
const farFromRoadsM = 80;

/** What the search for one route's landmarks asks its world, and what it has placed so far. */
export class SitingContext {
  readonly placed: PlacedLandmark[] = [];
  readonly length: number;

  constructor(readonly world: WorldLayout) {
    this.length = world.route.length;
  }

  /** Height of the land in full detail. */
  fineHeightAt(x: number, z: number): number {
    return this.world.field.heightAt(x, z);
  }

  /** Height of the ground as it is drawn, which doors, walls and feet meet. */
  coarseHeightAt(x: number, z: number): number {
    return this.world.grid.heightAt(x, z);
  }

  roadDistanceAt(x: number, z: number): number {
    return this.world.field.near(x, z)?.d ?? farFromRoadsM;
  }

  sitePoint(d: number, lat: number): RoutePoint {
    const { route } = this.world;
    return besideRoute(route, route.wrap(d), lat);
  }

  /** 1 where snow lies on the land so high up, else 0. */
  snowAt(alt: number): number {
    const {
      route,
      theme: { ground },
    } = this.world;
    return alt - route.minAlt > ground.snowLine ? 1 : 0;
  }

  /** A place on the road, with the way from it to one side. */
  acrossFrom(d: number, side: Side): { x: number; z: number; ux: number; uz: number } {
    const { x, z, dirX, dirZ } = this.sitePoint(d, 0);
    return { x, z, ux: -dirZ * side, uz: dirX * side };
  }

  /** Heights of the drawn ground at a place and in eight directions around it. */
  ringHeights(x: number, z: number, radius: number): GroundHeights {
    const mid = this.coarseHeightAt(x, z);
    const around = evenFirst.map((k) =>
      this.coarseHeightAt(x + radius * Math.cos(k * eighthRad), z + radius * Math.sin(k * eighthRad)),
    );
    return { lo: Math.min(mid, ...around), hi: Math.max(mid, ...around), mid };
  }

  /**
   * Heights of the land in full detail at a place and around it. Undefined where they differ by more than the
   * tolerance.
   */
  flatnessAt(x: number, z: number, radius: number, toleranceM: number): GroundHeights | undefined {
    const mid = this.fineHeightAt(x, z);
    const heights = { lo: mid, hi: mid, mid };
    for (const k of evenFirst) {
      const height = this.fineHeightAt(x + radius * Math.cos(k * eighthRad), z + radius * Math.sin(k * eighthRad));
      heights.lo = Math.min(heights.lo, height);
      heights.hi = Math.max(heights.hi, height);
      if (heights.hi - heights.lo > toleranceM) return undefined;
    }
    return heights;
  }

  /** Mean height of the land `radius` metres away in the given directions. */
  heightAround(x: number, z: number, radius: number, directionsRad: readonly number[]): number {
    const sum = directionsRad.reduce(
      (total, rad) => total + this.fineHeightAt(x + radius * Math.cos(rad), z + radius * Math.sin(rad)),
      0,
    );
    return sum / directionsRad.length;
  }

  /** Whether there is a lake, a pond or the sea, and the ground lies that much below its level. */
  isDeep(x: number, z: number, depthM: number): boolean {
    const level = this.world.field.waterAt(x, z);
    return level !== undefined && this.fineHeightAt(x, z) <= level - depthM;
  }

  /** Distance along a straight line at which the test first holds, to 2 m. */
  firstHitAlong(
    { x, z, ux, uz }: { x: number; z: number; ux: number; uz: number },
    from: number,
    to: number,
    test: (x: number, z: number) => boolean,
  ): number | undefined {
    const holds = (s: number) => test(x + ux * s, z + uz * s);
    for (let s = from; s < to; s += 8) {
      if (!holds(s)) continue;
      for (let before = Math.max(from, s - 6); before < s; before += 2) if (holds(before)) return before;
      return s;
    }
    return undefined;
  }
}

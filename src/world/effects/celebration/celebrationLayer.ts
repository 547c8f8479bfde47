import { Group } from "three";
import { Disposer } from "../../../core/disposer";
import type { QualityLevel } from "../../quality/tiers";
import type { WorldLayout } from "../../records";
import { LightTrail } from "./lightTrail";
import { LitPath } from "./litPath";
import type { PathPoint } from "./resamplePath";
import { RoadRings } from "./roadRings";

/** What each quality level draws, the weakest first. */
export const celebrationCaps = [
  { rings: 1, trailStep: 0.5, pathPts: 12, roadBand: false, fancyRing: false },
  { rings: 2, trailStep: 0.25, pathPts: 18, roadBand: true, fancyRing: false },
  { rings: 3, trailStep: 0.25, pathPts: 24, roadBand: true, fancyRing: true },
] as const;

/**
 * Effects that celebrate on the road itself: rings of light, a trail behind the rider's own wheels, and the way ahead
 * lit up.
 */
export class CelebrationLayer {
  readonly group = new Group();
  readonly #owned = new Disposer();
  readonly #rings: RoadRings;
  readonly #trail: LightTrail;
  readonly #path: LitPath;
  #dirX = 0;
  #dirZ = 1;

  /** With the world's ground, rings follow its roads; without it they lie level. */
  constructor(quality: QualityLevel, world?: Pick<WorldLayout, "field">) {
    const { rings, trailStep, pathPts, roadBand, fancyRing } = celebrationCaps[quality] ?? celebrationCaps[1];
    this.#rings = this.#owned.own(new RoadRings(rings, fancyRing, world?.field));
    this.#trail = this.#owned.own(new LightTrail(trailStep, roadBand));
    this.#path = this.#owned.own(new LitPath(pathPts, quality === 0 ? 1.3 : 1.15));
    this.group.name = "celebration";
    this.group.add(this.#rings.group, this.#trail.mesh, this.#path.points);
    this.#owned.defer(() => this.group.clear());
  }

  /** Starts a ring that runs outwards over the road from a place on it. */
  pulse(x: number, y: number, z: number, colour: number, strength: number, time: number): void {
    this.#rings.pulse(x, y, z, colour, strength, time, this.#dirX, this.#dirZ);
  }

  /** Leaves a trail of light behind the rider's own wheels. A trail that shows already goes on for longer. */
  trail(colour: number, durationS: number, strength: number, time: number): void {
    this.#trail.start(colour, durationS, strength, time);
  }

  /** Lights up a way, beginning with its first point. */
  path(points: readonly PathPoint[], colour: number, time: number): void {
    this.#path.show(points, colour, time);
  }

  /**
   * Has to run each frame, with the place where the rider's wheels touch the road, the direction there, and the speed
   * in m/s.
   */
  update(dt: number, time: number, x: number, y: number, z: number, dirX: number, dirZ: number, speed: number): void {
    const length = Math.hypot(dirX, dirZ);
    if (length > 0 && Number.isFinite(length)) {
      this.#dirX = dirX / length;
      this.#dirZ = dirZ / length;
    }
    this.#rings.update(time);
    this.#trail.update(dt, time, x, y, z, this.#dirX, this.#dirZ, speed);
    this.#path.update(time, x, z, this.#dirX, this.#dirZ);
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

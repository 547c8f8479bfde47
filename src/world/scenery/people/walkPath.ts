import type { HeightAt } from "../../landscape/buildSite";
import type { Place } from "../../records";
import { MovingState } from "../../riders/crowd/movingState";
import { hash3 } from "../../space/random";

/** A way on foot: points at equal distances, three numbers each. */
export interface WalkPath {
  points: Float64Array;
  stepM: number;
}

export function walkPath(points: readonly Place[], stepM: number, groundAt: HeightAt): WalkPath {
  return { points: Float64Array.from(points.flatMap(([x, z]) => [x, groundAt(x, z), z])), stepM };
}

/** Most radians by which somebody turns in a second. */
const turnRadS = 3.5;
/** Metres that everybody keeps to the right of their path, so that two can pass. */
const asideM = 0.2;

/** Somebody who walks up and down a path. */
export class Walker {
  /** Where they are now, counted from the origin. */
  readonly state = new MovingState();
  readonly #lengthM: number;
  /**
   * Metres along the path, and 1 forwards or -1 back. Numbers in a list change in place; fields would leave garbage.
   */
  readonly #way: Float64Array;

  constructor(
    private readonly path: WalkPath,
    private readonly speedMs: number,
    key: number,
    private readonly origin: { x: number; y: number; z: number },
  ) {
    this.#lengthM = (path.points.length / 3 - 1) * path.stepM;
    this.#way = Float64Array.of(hash3(key, 3, 917) * this.#lengthM, hash3(key, 5, 919) < 0.5 ? 1 : -1);
    // The first call turns them along their path, the second sets them on their way.
    this.advance(0, 2 * Math.PI);
    this.advance(0);
  }

  /**
   * Moves them on. Whoever looks away from their path first turns, in a small bow. It is one long function, as numbers
   * handed to others would leave garbage.
   */
  advance(elapsedS: number, mostTurn = turnRadS * elapsedS): void {
    const {
      path: { points, stepM },
      origin,
      state: { numbers },
    } = this;
    const way = this.#way;
    if (way[0] >= this.#lengthM) way[1] = -1;
    else if (way[0] <= 0) way[1] = 1;
    const last = points.length / 3 - 2;
    let at = 3 * Math.min(last, Math.floor(way[0] / stepM));
    const off =
      Math.atan2((points[at + 3] - points[at]) * way[1], (points[at + 5] - points[at + 2]) * way[1]) - numbers[3];
    let turn = Math.atan2(Math.sin(off), Math.cos(off));
    // Turning round goes to the left, which leads to the other side of the path.
    if (turn < -2.5) turn += 2 * Math.PI;
    const turned = Math.min(mostTurn, Math.max(-mostTurn, turn));
    numbers[3] += turned;
    const aheadMs = this.speedMs * Math.max(0, Math.cos(turn));
    numbers[4] = elapsedS > 0 ? aheadMs + (asideM * Math.abs(turned)) / elapsedS : aheadMs;
    way[0] = Math.min(this.#lengthM, Math.max(0, way[0] + way[1] * aheadMs * elapsedS));

    at = 3 * Math.min(last, Math.floor(way[0] / stepM));
    const share = (way[0] - (at / 3) * stepM) / stepM;
    numbers[0] = points[at] + (points[at + 3] - points[at]) * share - origin.x - asideM * Math.cos(numbers[3]);
    numbers[1] = points[at + 1] + (points[at + 4] - points[at + 1]) * share - origin.y;
    numbers[2] = points[at + 2] + (points[at + 5] - points[at + 2]) * share - origin.z + asideM * Math.sin(numbers[3]);
  }
}

import type { HeightAt } from "../../landscape/buildSite";
import type { Place } from "../../records";
import { MovingState } from "../../riders/crowd/movingState";
import { hash3 } from "../../space/random";

/** A way on foot: points at equal distances, three numbers each. */
export interface WalkPath { points: Float64Array; stepM: number }

export function walkPath(points: readonly Place[], stepM: number, groundAt: HeightAt): WalkPath {
  return { points: Float64Array.from(points.flatMap(([x, z]) => [x, groundAt(x, z), z])), stepM };
}

/** Somebody turns by so much in a second. */
const turnRadS = 3.5;

/** Somebody who walks up and down a path. */
export class Walker {
  /** Where they are now, seen from the origin. */
  readonly state = new MovingState();
  readonly #lengthM: number;
  /** Metres along the path, and 1 forwards or -1 back. Numbers in a list change in place; fields would leave garbage. */
  readonly #way: Float64Array;

  constructor(private readonly path: WalkPath, private readonly speedMs: number, key: number, private readonly origin: { x: number; y: number; z: number }) {
    this.#lengthM = (path.points.length / 3 - 1) * path.stepM;
    this.#way = Float64Array.of(hash3(key, 3, 917) * this.#lengthM, hash3(key, 5, 919) < 0.5 ? 1 : -1);
    this.#stand();
    this.state.dirRad = this.#heading();
    this.state.speed = speedMs;
  }

  /** Whoever has to turn stands still for as long as they look away from their path. */
  advance(elapsedS: number): void {
    const way = this.#way;
    const { state } = this;
    if (way[0] >= this.#lengthM) way[1] = -1;
    else if (way[0] <= 0) way[1] = 1;
    const off = this.#heading() - state.dirRad;
    const turn = Math.atan2(Math.sin(off), Math.cos(off));
    const most = turnRadS * elapsedS;
    state.dirRad += Math.min(most, Math.max(-most, turn));
    state.speed = this.speedMs * Math.max(0, Math.cos(turn));
    way[0] = Math.min(this.#lengthM, Math.max(0, way[0] + way[1] * state.speed * elapsedS));
    this.#stand();
  }

  #segment(): number {
    const { path: { points, stepM } } = this;
    return Math.min(points.length / 3 - 2, Math.floor(this.#way[0] / stepM));
  }

  #heading(): number {
    const { path: { points } } = this;
    const at = 3 * this.#segment();
    const dir = this.#way[1];
    return Math.atan2((points[at + 3] - points[at]) * dir, (points[at + 5] - points[at + 2]) * dir);
  }

  #stand(): void {
    const { path: { points, stepM }, origin, state } = this;
    const segment = this.#segment();
    const at = 3 * segment;
    const share = this.#way[0] / stepM - segment;
    state.x = points[at] + (points[at + 3] - points[at]) * share - origin.x;
    state.y = points[at + 1] + (points[at + 4] - points[at + 1]) * share - origin.y;
    state.z = points[at + 2] + (points[at + 5] - points[at + 2]) * share - origin.z;
  }
}

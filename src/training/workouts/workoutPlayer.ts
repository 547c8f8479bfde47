import { clamp, roundTo } from "../../core/numbers";
import type { WorkoutStep } from "../records";
import { stepTimeline, targetAt, type TimelineStep } from "./steps";

export type PlayerEvent =
  /** `n` seconds are left in the current step. */
  | { kind: "countdown"; n: 3 | 2 | 1 }
  /** The step at `index` has begun. */
  | { kind: "interval"; index: number }
  | { kind: "done" };

/** Goes through a workout, only ever forward. */
export class WorkoutPlayer {
  readonly segs: readonly TimelineStep[];
  readonly totalS: number;
  posS = 0;
  /** Factor for the power of every step. */
  scale = 1;
  index = 0;
  done: boolean;

  constructor(steps: readonly WorkoutStep[]) {
    this.segs = stepTimeline(steps);
    this.totalS = this.segs.at(-1)?.endS ?? 0;
    this.done = this.segs.length === 0;
  }

  get seg(): TimelineStep {
    return this.segs[Math.min(this.index, this.segs.length - 1)];
  }
  get next(): TimelineStep | undefined {
    return this.segs[this.index + 1];
  }
  get segElapsedS(): number {
    return this.posS - this.seg.startS;
  }
  get segRemainingS(): number {
    return Math.max(0, this.seg.endS - this.posS);
  }
  get remainingS(): number {
    return Math.max(0, this.totalS - this.posS);
  }
  get planFraction(): number {
    return targetAt(this.seg, this.segElapsedS);
  }

  targetW(ftpW: number): number {
    return roundTo(ftpW * this.planFraction * this.scale);
  }

  adjust(delta: number): number {
    return (this.scale = clamp(roundTo(this.scale + delta, 0.05), 0.5, 1.5));
  }

  skip(): PlayerEvent[] {
    if (this.done) return [];
    const { next } = this;
    if (!next) return this.#finish();
    this.posS = next.startS;
    this.index = next.index;
    return [{ kind: "interval", index: next.index }];
  }

  advance(dtS: number): PlayerEvent[] {
    if (this.done || !(dtS > 0)) return [];
    const events: PlayerEvent[] = [];
    const { endS } = this.seg;
    const leftBefore = endS - this.posS;
    this.posS = Math.min(this.totalS, this.posS + dtS);
    const left = endS - this.posS;
    for (const n of [3, 2, 1] as const) if (leftBefore > n && left <= n) events.push({ kind: "countdown", n });
    while (this.next && this.posS >= this.seg.endS) events.push({ kind: "interval", index: ++this.index });
    return this.posS >= this.totalS ? [...events, ...this.#finish()] : events;
  }

  #finish(): PlayerEvent[] {
    this.posS = this.totalS;
    this.done = true;
    return [{ kind: "done" }];
  }
}

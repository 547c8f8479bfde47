import type { RideTarget } from "../../core/records";

const leastGapMs = 250;

const isNear = (a: number, b: number, by: number) => Math.abs(a - b) < by - 1e-9;

/** Whether two targets are so alike that the rider would feel no difference. */
export function sameTarget(before: RideTarget | null, next: RideTarget): boolean {
  if (before?.kind === "ride" && next.kind === "ride")
    return isNear(before.gradePct, next.gradePct, 0.1) && isNear(before.windMs ?? 0, next.windMs ?? 0, 0.25);
  if (before?.kind === "grade" && next.kind === "grade") return isNear(before.pct, next.pct, 0.1);
  if (before?.kind === "erg" && next.kind === "erg") return isNear(before.watts, next.watts, 2);
  return before?.kind === "free" && next.kind === "free";
}

/** Tells the trainer what a game wants of it: only what is new, and not more often than it can follow. */
export class PacedTarget {
  #last: RideTarget | null = null;
  #sentMs = -Infinity;

  constructor(
    private readonly setTarget: (target: RideTarget) => void,
    private readonly nowMs: () => number,
  ) {}

  offer(target: RideTarget): void {
    if (this.nowMs() - this.#sentMs >= leastGapMs && !sameTarget(this.#last, target)) this.send(target);
  }

  /** Sends a target at once, whatever came before. */
  send(target: RideTarget): void {
    this.#last = target;
    this.#sentMs = this.nowMs();
    this.setTarget(target);
  }
}

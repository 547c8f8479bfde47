import type { EventRideInfo } from "../../online/groups/event/eventRide";

const lateAfterMs = 15_000;

/** Counts from the official start, or from a late rider's own. */
export class EventClock {
  late = false;
  /** The ride was cancelled before its start: nobody sets out before they have decided to ride alone. */
  isOff = false;
  /** The ride was cancelled, and the rider has set out all the same. */
  isAlone = false;
  #goAtMs: number | null = null;

  /** `serverMs` is the present server time. */
  constructor(
    private readonly event: EventRideInfo | undefined,
    private readonly serverMs: () => number,
  ) {}

  get started(): boolean {
    return this.#goAtMs !== null;
  }

  cancel(): void {
    this.isOff = this.event !== undefined && !this.started;
  }

  rideAlone(): void {
    this.isOff = false;
    this.isAlone = true;
  }

  /** Seconds until the start; null when there is nothing to wait for. */
  waitS(): number | null {
    if (!this.event || this.started || this.isAlone) return null;
    const waitS = (this.event.startAt - this.serverMs()) / 1000;
    return waitS > 0 ? waitS : null;
  }

  /** Only the first time counts: a pause doesn't start a race again. */
  go(): void {
    if (!this.event || this.started) return;
    this.#goAtMs = this.serverMs();
    this.late = this.#goAtMs - this.event.startAt > lateAfterMs;
  }

  /** Time of the race after `rideS` seconds of riding: pauses count in a race. */
  timeS(rideS: number): number {
    if (!this.event || this.isAlone) return rideS;
    const startMs = this.late ? (this.#goAtMs ?? NaN) : this.event.startAt;
    const passedS = (this.serverMs() - startMs) / 1000;
    return Number.isFinite(passedS) && passedS > rideS ? passedS : rideS;
  }
}

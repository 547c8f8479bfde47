import { crankCounter, type RevEvent } from "../sensors/revCounter";

const crankFreshMs = 3000;

/** Many trainers always report cadence 0 and count their crank elsewhere. Times are in ms. */
export class FtmsCadence {
  readonly #crank = crankCounter();
  /** The trainer has reported a cadence of its own, which then counts until the next connect. */
  #isSeen = false;
  #crankAt = -Infinity;

  /** The trainer's own cadence, or nothing while the crank is in charge. */
  fromFtms(rpm: number | undefined, now: number): number | undefined {
    if (rpm !== undefined && rpm > 0) this.#isSeen = true;
    return !this.#isSeen && now - this.#crankAt < crankFreshMs ? undefined : rpm;
  }

  fromCrank(event: RevEvent, now: number): number | undefined {
    if (this.#isSeen) return undefined;
    this.#crankAt = now;
    return Math.round(this.#crank.update(event, now));
  }

  reset(): void {
    this.#isSeen = false;
    this.#crankAt = -Infinity;
    this.#crank.reset();
  }
}

import { crankCounter, type RevEvent } from "../sensors/revCounter";

const crankFreshMs = 3000;

/**
 * Chooses between the cadence that a trainer reports and the one from its crank's turns. Many trainers always report 0
 * and count their crank in another service. Times are in ms.
 */
export class FtmsCadence {
  readonly #crank = crankCounter();
  /** Whether the trainer has reported a cadence above 0. If so, its crank is ignored until the next connect. */
  #isSeen = false;
  #crankAt = -Infinity;

  /** Takes the cadence that the trainer reports. Returns nothing while the crank's turns are used instead. */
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

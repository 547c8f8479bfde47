interface Sample {
  c: number;
  s: number;
  r: number;
}

const kept = 8;
const slowestMs = 10_000;
const jumpMs = 50;
/** An older ping is only preferred to recent ones that took at least this much longer. */
const slowerMs = 500;

const roundTrip = ({ c, r }: Sample) => r - c;
const counts = (sample: Sample) =>
  roundTrip(sample) >= 0 && roundTrip(sample) <= slowestMs && Number.isFinite(sample.s);

/** Estimates the service's time from pings. The quickest one errs least. */
export class ServerClock {
  #samples: readonly Sample[] = [];
  /**
   * The ping that tells the time. It is chosen when something new is known, because a race asks for the time in each
   * frame. It outlives the others where a line gets slow: otherwise, a race's time would jump by seconds.
   */
  #best: Sample | undefined;
  #apartMs: number;
  #trustedFromMs = -Infinity;

  /**
   * Pings are measured by a clock that nobody corrects, so that the service's time goes on evenly when the system
   * corrects its own.
   */
  constructor(
    private readonly wallMs: () => number = Date.now,
    readonly steadyMs: () => number = wallMs,
  ) {
    this.#apartMs = wallMs() - steadyMs();
  }

  /** Adds a ping: when it left, what the service's clock said, and when the answer was here. */
  add(c: number, s: number, r: number): void {
    this.#samples = [...this.#samples, { c, s, r }].slice(-kept);
    this.#choose();
  }

  /**
   * Whether the system has corrected its clock or has slept since this was last asked. What was measured before then
   * counts only until there is something newer.
   */
  hasJumped(): boolean {
    const formerMs = this.#apartMs;
    // Updated even where nothing has happened: on many machines, the two clocks drift apart by a second in some hours.
    this.#apartMs = this.wallMs() - this.steadyMs();
    if (Math.abs(this.#apartMs - formerMs) < jumpMs) return false;
    this.#trustedFromMs = this.steadyMs();
    this.#choose();
    return true;
  }

  /** The service's time minus the system's. */
  get offsetMs(): number | undefined {
    const best = this.#best;
    return best && Math.round(best.s - (best.c + best.r) / 2 + this.steadyMs() - this.wallMs());
  }

  /** Round trip of the line as it is now, in ms. */
  get rttMs(): number | undefined {
    const trips = this.#trusted(this.#samples).map(roundTrip);
    return trips.length > 0 ? Math.min(...trips) : undefined;
  }

  now(fallbackOffsetMs = 0): number {
    return this.wallMs() + (this.offsetMs ?? fallbackOffsetMs);
  }

  #choose(): void {
    const trusted = this.#trusted(this.#best ? [this.#best, ...this.#samples] : this.#samples);
    const countedMs = (sample: Sample) => roundTrip(sample) + (this.#samples.includes(sample) ? 0 : slowerMs);
    [this.#best] = trusted.toSorted((a, b) => countedMs(a) - countedMs(b));
  }

  #trusted(samples: readonly Sample[]): readonly Sample[] {
    const good = samples.filter(counts);
    const newer = good.filter(({ c }) => c >= this.#trustedFromMs);
    return newer.length > 0 ? newer : good;
  }
}

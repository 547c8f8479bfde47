interface Sample { c: number; s: number; r: number }

const kept = 8;
const slowestMs = 10_000;

const roundTrip = ({ c, r }: Sample) => r - c;
const counts = (sample: Sample) => roundTrip(sample) >= 0 && roundTrip(sample) <= slowestMs && Number.isFinite(sample.s);

/** The service's time, from how long pings take. The quickest one errs least. */
export class ServerClock {
  #samples: readonly Sample[] = [];

  constructor(private readonly localMs: () => number = Date.now) {}

  /** When the ping left, what the service's clock said, and when the answer was here. */
  add(c: number, s: number, r: number): void {
    this.#samples = [...this.#samples, { c, s, r }].slice(-kept);
  }

  /** What was measured by a clock that has jumped. */
  forget(): void { this.#samples = []; }

  get offsetMs(): number | undefined {
    const best = this.#best;
    return best && Math.round(best.s - (best.c + best.r) / 2);
  }

  get rttMs(): number | undefined {
    const best = this.#best;
    return best && roundTrip(best);
  }

  now(fallbackOffsetMs = 0): number { return this.localMs() + (this.offsetMs ?? fallbackOffsetMs); }

  get #best(): Sample | undefined {
    return this.#samples.filter(counts).reduce<Sample | undefined>((best, sample) => best && roundTrip(best) <= roundTrip(sample) ? best : sample, undefined);
  }
}

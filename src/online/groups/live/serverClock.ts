interface Sample { c: number; s: number; r: number }

const kept = 8;
const slowestMs = 10_000;
const jumpMs = 50;

const roundTrip = ({ c, r }: Sample) => r - c;
const counts = (sample: Sample) => roundTrip(sample) >= 0 && roundTrip(sample) <= slowestMs && Number.isFinite(sample.s);

/** The service's time, from how long pings take. The quickest one errs least. */
export class ServerClock {
  #samples: readonly Sample[] = [];
  /** Chosen when something new is known: a race asks for the time in each frame. */
  #best: Sample | undefined;
  #apartMs: number;
  #trustedFromMs = -Infinity;

  /** Pings are measured by a clock that nobody corrects, so that the service's time goes on evenly when the system corrects its own. */
  constructor(private readonly wallMs: () => number = Date.now, readonly steadyMs: () => number = wallMs) {
    this.#apartMs = wallMs() - steadyMs();
  }

  /** When the ping left, what the service's clock said, and when the answer was here. */
  add(c: number, s: number, r: number): void {
    this.#samples = [...this.#samples, { c, s, r }].slice(-kept);
    this.#choose();
  }

  /** Whether the system has corrected its clock or has slept since this was last asked. What was measured before then counts only until there is something newer. */
  hasJumped(): boolean {
    const apartMs = this.wallMs() - this.steadyMs();
    if (Math.abs(apartMs - this.#apartMs) < jumpMs) return false;
    this.#apartMs = apartMs;
    this.#trustedFromMs = this.steadyMs();
    this.#choose();
    return true;
  }

  /** The service's time minus the system's. */
  get offsetMs(): number | undefined {
    const best = this.#best;
    return best && Math.round(best.s - (best.c + best.r) / 2 + this.steadyMs() - this.wallMs());
  }

  get rttMs(): number | undefined {
    const best = this.#best;
    return best && roundTrip(best);
  }

  now(fallbackOffsetMs = 0): number { return this.wallMs() + (this.offsetMs ?? fallbackOffsetMs); }

  #choose(): void {
    const good = this.#samples.filter(counts);
    const newer = good.filter(({ c }) => c >= this.#trustedFromMs);
    this.#best = (newer.length > 0 ? newer : good).reduce<Sample | undefined>((best, sample) => best && roundTrip(best) <= roundTrip(sample) ? best : sample, undefined);
  }
}

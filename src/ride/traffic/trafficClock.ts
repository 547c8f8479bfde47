import { finiteOr } from "../../core/numbers";

interface Rhythm {
  /** Average time between two arrivals at a density of 1. */
  meanS: number;
  /** Time until the next try after nobody could come. */
  retryS: number;
}

/** Times the arrival of the next people on the road, and notices when the rider's count of laps jumps. */
export class TrafficClock {
  readonly density: number;
  isRunning = false;
  #lastSelfM = 0;
  #leftS = 0;

  constructor(
    density: number,
    private readonly rhythm: Rhythm,
    private readonly random: () => number,
  ) {
    this.density = Math.max(0, finiteOr(density, 1));
  }

  start(): void {
    this.isRunning = true;
    this.#leftS = this.#gapS();
  }

  /** Returns by how many metres everybody has to be moved after the rider's count of laps has jumped; else 0. */
  lapJump(selfM: number, lapM: number, loop: boolean): number {
    const movedM = selfM - this.#lastSelfM;
    this.#lastSelfM = selfM;
    return this.isRunning && loop && lapM > 0 && Math.abs(movedM) > lapM / 2 ? Math.round(movedM / lapM) * lapM : 0;
  }

  isDue(stepS: number): boolean {
    this.#leftS -= stepS;
    return this.#leftS <= 0;
  }

  wait(didCome: boolean): void {
    this.#leftS = didCome ? this.#gapS() : this.rhythm.retryS;
  }

  #gapS(): number {
    return (this.rhythm.meanS / Math.max(0.05, this.density)) * (0.5 + this.random());
  }
}

export function moveTowards(from: number, to: number, byAtMost: number): number {
  return from < to ? Math.min(to, from + byAtMost) : Math.max(to, from - byAtMost);
}

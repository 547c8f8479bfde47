import { seededRandom } from "../../core/random";

/** Random numbers that follow from a seed, so that courses and notes are the same everywhere. */
export class GameRandom {
  readonly next: () => number;

  constructor(seed: number) {
    this.next = seededRandom(seed >>> 0 || 2_654_435_769);
  }

  range(a: number, b: number): number {
    return a + (b - a) * this.next();
  }
  /** Whole number from `a` to `b`, both included. */
  int(a: number, b: number): number {
    return Math.floor(this.range(a, b + 1));
  }
  chance(p: number): boolean {
    return this.next() < p;
  }
  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.next() * list.length) % list.length];
  }
}

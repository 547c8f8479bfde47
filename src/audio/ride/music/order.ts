import { clamp } from "../../../core/numbers";

/** Returns the numbers from 0 to n − 1 in random order. `notFirst` never begins, unless it is the only one. */
export function shuffled(n: number, random: () => number, notFirst = -1): number[] {
  const list = Array.from({ length: n }, (_, i) => i);
  const swap = (a: number, b: number) => {
    [list[a], list[b]] = [list[b], list[a]];
  };
  const draw = (count: number) => Math.min(count - 1, Math.floor(clamp(random(), 0, 1) * count));
  for (let i = n - 1; i > 0; i--) swap(i, draw(i + 1));
  if (n > 1 && list[0] === notFirst) swap(0, 1 + draw(n - 1));
  return list;
}

/**
 * Goes through all numbers below `count` again and again, each time in another order. If there are several, none comes
 * twice in a row.
 */
export class ShuffleOrder {
  #order: readonly number[] = [];
  #at = 0;
  #last = -1;

  constructor(
    private readonly count: number,
    private readonly random: () => number = Math.random,
  ) {}

  next(): number {
    if (this.count <= 0) return -1;
    if (this.#at >= this.#order.length) {
      this.#order = shuffled(this.count, this.random, this.#last);
      this.#at = 0;
    }
    return (this.#last = this.#order[this.#at++]);
  }
}

/** Seconds for which two pieces blend. */
export const crossfadeS = (lengthS: number, capS = 4): number => Math.max(0, Math.min(capS, lengthS / 3));

/** Points of a crossfade in which both pieces together always sound as loud as one alone. `at` runs from 0 to 1. */
export function fadeCurve(pieces: number, up: boolean): { at: number; gain: number }[] {
  return Array.from({ length: pieces + 1 }, (_, k) => ({
    at: k / pieces,
    gain: (up ? Math.sin : Math.cos)(((k / pieces) * Math.PI) / 2),
  }));
}

export const nearEnd = (positionS: number, endS: number, leadS = 30): boolean => positionS >= endS - leadS;

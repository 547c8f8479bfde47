import { seededRandom, textHash } from "../../../src/core/random";

export interface Chance {
  /** Returns a number from 0 up to, but not including, 1. */
  (): number;
  between(from: number, to: number): number;
  pick<T>(list: readonly T[]): T;
  sign(): 1 | -1;
}

/**
 * Makes random numbers that are the same on every machine and in every run. A model's simple form, `NAME_low`, gets
 * those of the full one.
 */
export function chance(name: string): Chance {
  const draw = seededRandom(textHash(name.replace(/_low$/, "")));
  return Object.assign(draw, {
    between: (from: number, to: number) => from + (to - from) * draw(),
    pick: <T>(list: readonly T[]) => list[Math.floor(draw() * list.length)],
    sign: () => (draw() < 0.5 ? (-1 as const) : (1 as const)),
  });
}

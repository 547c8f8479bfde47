import { hash3 } from "../../space/random";

/**
 * Picks one of a list by a hash of `a`, `b` and `seed`, so that it doesn't depend on what was drawn at random before.
 * Undefined for an empty list.
 */
export function pickSeeded<T>(list: readonly T[], a: number, b: number, seed: number): T | undefined {
  return list[Math.min(list.length - 1, Math.floor(hash3(a, b, seed) * list.length))];
}

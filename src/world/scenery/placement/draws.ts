import { hash3 } from "../../space/random";

/** One of a list, by numbers alone: it stays the same whatever else is drawn before it. Undefined for an empty list. */
export function pickSeeded<T>(list: readonly T[], a: number, b: number, seed: number): T | undefined {
  return list[Math.min(list.length - 1, Math.floor(hash3(a, b, seed) * list.length))];
}

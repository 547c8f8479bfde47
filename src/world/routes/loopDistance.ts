import type { RoutePath } from "../records";

/** Distance forwards from one route distance to another on a loop, from 0 to less than the loop's length. */
export function forwardDistance(from: number, to: number, length: number): number {
  return (((to - from) % length) + length) % length;
}

/** The shorter way between two route distances of a loop. */
export function loopDistance(a: number, b: number, length: number): number {
  const forward = forwardDistance(a, b, length);
  return Math.min(forward, length - forward);
}

/** The shorter way between two route distances, whether or not the route is a loop. */
export function apartAlong({ loop, length }: Pick<RoutePath, "loop" | "length">, a: number, b: number): number {
  return loop ? loopDistance(a, b, length) : Math.abs(a - b);
}

/**
 * Moves `atM` by whole laps until it is nearest to `fromM`: on a loop, it may then lie before the route's start or
 * behind its end.
 */
export const countedOn = ({ loop, length }: Pick<RoutePath, "loop" | "length">, atM: number, fromM: number): number =>
  loop ? atM + Math.round((fromM - atM) / length) * length : atM;

/**
 * Distance from a place on a loop to the nearer end of the stretch that runs forwards from `from` to `to`; 0 within it.
 */
export function arcDistance(d: number, from: number, to: number, length: number): number {
  if (forwardDistance(from, d, length) <= forwardDistance(from, to, length)) return 0;
  return Math.min(forwardDistance(d, from, length), forwardDistance(to, d, length));
}

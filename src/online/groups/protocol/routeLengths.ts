import { fastestMs } from "./messages";

/** Kilometres of one lap of each route, for the service, which has no worlds. */
export const routeLengthsKm: ReadonlyMap<string, number> = new Map([
  ["spiegelsee", 26.9],
  ["raureif", 35.6],
  ["rebenhang", 33.6],
  ["buchenhoehen", 35.8],
  ["falkenjoch-runde", 61.1],
  ["klippenkueste", 61.9],
  ["rotfels", 61.5],
  ["weitblick", 97.7],
  ["domrunde", 16.5],
]);

/**
 * Seconds that these laps take at least, at the highest speed that is believed. 0 for a route that only newer programs
 * have.
 */
export const shortestTimeS = (route: string, laps: number): number =>
  (1000 * laps * (routeLengthsKm.get(route) ?? 0)) / fastestMs;

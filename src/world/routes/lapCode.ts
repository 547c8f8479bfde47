import type { Lap } from "../records";
import { composeLap, lapFits, type LapWorld } from "./laps";

/** Codes from this number on are a bit mask of several junctions. */
const maskBase = 32;
const maskJunctions = 5;

/**
 * One number names a lap to other riders: one junction, a mask of several, or −1 for the main road and for laps that
 * fit neither.
 */
export function lapCode({ ids }: Pick<Lap, "ids">): number {
  if (ids.length === 1) return ids[0] < maskBase ? ids[0] : -1;
  if (ids.length === 0 || ids.some((id) => id >= maskJunctions)) return -1;
  return ids.reduce((code, id) => code + 2 ** id, maskBase);
}

/** Finds the lap that a code names; undefined when this world has no such lap. */
export function lapFromCode(world: LapWorld, code: number): Lap | undefined {
  const ids = code < 0 ? [] : code < maskBase ? [code] : maskedIds(world, code - maskBase);
  return lapFits(world, ids) ? composeLap(world, ids) : undefined;
}

/** Reads the junctions from a mask, in the order of the ride. */
function maskedIds({ junctions }: LapWorld, mask: number): number[] {
  const ids = Array.from({ length: maskJunctions }, (_, id) => id).filter((id) => mask & (1 << id));
  return ids.sort((a, b) => (junctions[a]?.atM ?? 0) - (junctions[b]?.atM ?? 0));
}

import type { Lap } from "../records";
import { composeLap, lapFits, type LapWorld } from "./laps";

/** From here on a code is a mask of junctions. */
const maskBase = 32;
const maskJunctions = 5;

/** One number names a lap to other riders: −1 the main road, else one junction or a mask of several. */
export function lapCode({ ids }: Pick<Lap, "ids">): number {
  if (ids.length === 1) return ids[0] < maskBase ? ids[0] : -1;
  if (ids.length === 0 || ids.some((id) => id >= maskJunctions)) return -1;
  return ids.reduce((code, id) => code + 2 ** id, maskBase);
}

/** Undefined when this world has no such lap. */
export function lapFromCode(world: LapWorld, code: number): Lap | undefined {
  const ids = code < 0 ? [] : code < maskBase ? [code] : maskedIds(world, code - maskBase);
  return lapFits(world, ids) ? composeLap(world, ids) : undefined;
}

/** In the order of the ride. */
function maskedIds({ junctions }: LapWorld, mask: number): number[] {
  const ids = Array.from({ length: maskJunctions }, (_, id) => id).filter((id) => mask & (1 << id));
  return ids.sort((a, b) => (junctions[a]?.atM ?? 0) - (junctions[b]?.atM ?? 0));
}

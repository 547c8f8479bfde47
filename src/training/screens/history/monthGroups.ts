import { monthStart } from "../../analysis/calendar";
import type { RideMeta } from "../../records";

export interface MonthGroup {
  /** Local midnight of its first day. */
  start: number;
  /** Of all its rides, also of those that aren't listed yet. */
  count: number;
  durationS: number;
  listed: readonly RideMeta[];
}

/** The first rides of the list by month. Months of which none is listed are left out. */
export function monthGroups(rides: readonly RideMeta[], listedCount: number): MonthGroup[] {
  const months = new Map<number, RideMeta[]>();
  for (const ride of rides) {
    const start = monthStart(ride.startedAt);
    months.set(start, [...(months.get(start) ?? []), ride]);
  }
  const listed = new Set(rides.slice(0, listedCount));
  return [...months]
    .map(([start, all]) => ({
      start,
      count: all.length,
      durationS: all.reduce((sum, { durationS }) => sum + durationS, 0),
      listed: all.filter((ride) => listed.has(ride)),
    }))
    .filter((month) => month.listed.length > 0);
}

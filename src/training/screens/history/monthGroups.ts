import { monthStart } from "../../analysis/calendar";
import type { RideMeta } from "../../records";

export interface MonthGroup {
  /** Local midnight of the month's first day. */
  start: number;
  /** Number of all rides in the month, also of those that aren't listed yet. `durationS` is their total. */
  count: number;
  durationS: number;
  listed: readonly RideMeta[];
}

/** Groups the first rides of the list by month. Months without a listed ride are left out. */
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

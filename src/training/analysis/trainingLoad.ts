import type { RideMeta } from "../records";
import { dayStart, monthStart, weekStart } from "./calendar";

export interface LoadDay {
  /** Midnight where the rider is, in ms since 1970. */
  day: number;
  tss: number;
  /** Fitness: weighted mean of the daily TSS over about six weeks. */
  ctl: number;
  /** Fatigue: weighted mean of the daily TSS over about seven days. */
  atl: number;
  /** Form on the morning of that day: fitness minus fatigue. */
  tsb: number;
}

/** Returns the last `days` days, today included, oldest first. */
export function trainingLoad(
  rides: readonly { startedAt: number; tss: number }[],
  nowMs: number,
  days: number,
): LoadDay[] {
  if (!(days > 0)) return [];
  const today = dayStart(nowMs);
  const firstShown = dayStart(nowMs, 1 - days);
  let day = firstShown;
  const loads = new Map<number, number>();
  for (const { startedAt, tss } of rides) {
    const rideDay = dayStart(startedAt);
    loads.set(rideDay, (loads.get(rideDay) ?? 0) + tss);
    if (rideDay < day) day = rideDay;
  }
  const shown: LoadDay[] = [];
  for (let ctl = 0, atl = 0; day <= today; day = dayStart(day, 1)) {
    const tss = loads.get(day) ?? 0;
    const tsb = ctl - atl;
    ctl += (tss - ctl) / 42;
    atl += (tss - atl) / 7;
    if (day >= firstShown) shown.push({ day, tss, ctl, atl, tsb });
  }
  return shown;
}

export interface RideTotals {
  /** Local midnight of the first day. */
  start: number;
  rides: number;
  durationS: number;
  distanceM: number;
  workKj: number;
}

type Totalled = Pick<RideMeta, "startedAt" | "durationS" | "distanceM" | "avgPowerW">;

/** Returns totals of weeks, oldest first. The last one is the current week. */
export const weeklyTotals = (rides: readonly Totalled[], weeks: number, nowMs: number): RideTotals[] =>
  totals(rides, weeks, nowMs, weekStart);
export const monthlyTotals = (rides: readonly Totalled[], months: number, nowMs: number): RideTotals[] =>
  totals(rides, months, nowMs, monthStart);

function totals(
  rides: readonly Totalled[],
  count: number,
  nowMs: number,
  startOf: (timeMs: number, later?: number) => number,
): RideTotals[] {
  const spans = new Map<number, RideTotals>();
  for (let later = 1 - count; later <= 0; later++) {
    const start = startOf(nowMs, later);
    spans.set(start, { start, rides: 0, durationS: 0, distanceM: 0, workKj: 0 });
  }
  for (const ride of rides) {
    const span = spans.get(startOf(ride.startedAt));
    if (!span) continue;
    span.rides++;
    span.durationS += ride.durationS;
    span.distanceM += ride.distanceM;
    span.workKj += (ride.avgPowerW * ride.durationS) / 1000;
  }
  return [...spans.values()];
}

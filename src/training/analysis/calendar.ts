// Local calendar days. A day may have 23 or 25 hours, so none of this counts in hours.

/** Returns local midnight of the day of `timeMs`, or of the day `laterDays` later. */
export function dayStart(timeMs: number, laterDays = 0): number {
  const date = new Date(timeMs);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + laterDays).getTime();
}

/** Returns local midnight of the Monday on or before `timeMs`, or of the one `laterWeeks` later. */
export function weekStart(timeMs: number, laterWeeks = 0): number {
  const sinceMonday = (new Date(timeMs).getDay() + 6) % 7;
  return dayStart(timeMs, laterWeeks * 7 - sinceMonday);
}

/** Returns local midnight of the month's first day. */
export function monthStart(timeMs: number, laterMonths = 0): number {
  const date = new Date(timeMs);
  return new Date(date.getFullYear(), date.getMonth() + laterMonths, 1).getTime();
}

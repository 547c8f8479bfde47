// Local calendar days. A day may have 23 or 25 hours, so nobody steps by hours.

/** Local midnight of that moment's day, or of one so many days later. */
export function dayStart(timeMs: number, laterDays = 0): number {
  const date = new Date(timeMs);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + laterDays).getTime();
}

/** Midnight of the Monday before, or of that day. */
export function weekStart(timeMs: number, laterWeeks = 0): number {
  const sinceMonday = (new Date(timeMs).getDay() + 6) % 7;
  return dayStart(timeMs, laterWeeks * 7 - sinceMonday);
}

/** Midnight of the month's first day. */
export function monthStart(timeMs: number, laterMonths = 0): number {
  const date = new Date(timeMs);
  return new Date(date.getFullYear(), date.getMonth() + laterMonths, 1).getTime();
}

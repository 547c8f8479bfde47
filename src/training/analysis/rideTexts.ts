import { roundTo } from "../../core/numbers";
import { formatDate, formatElapsed, formatNumber } from "../../i18n/format";

/** Formats a duration, rounded: 59.6 s is 1:00. The live clock of a ride shows a second only once it is over. */
export const formatDuration = (seconds: number): string => formatElapsed(roundTo(seconds));

const hoursAndMinutes = (seconds: number): [hours: number, minutes: string, twoDigits: string] => {
  const minutes = Math.max(0, roundTo(seconds / 60));
  const rest = String(minutes % 60);
  return [Math.floor(minutes / 60), rest, rest.padStart(2, "0")];
};

/** 1:05 for an hour and five minutes. */
export function formatHourMinute(seconds: number): string {
  const [hours, , minutes] = hoursAndMinutes(seconds);
  return `${hours}:${minutes}`;
}

/** "1 h 05 min", or "45 min". */
export function formatHoursMinutes(seconds: number): string {
  const [hours, minutes, twoDigits] = hoursAndMinutes(seconds);
  return hours > 0 ? `${hours} h ${twoDigits} min` : `${minutes} min`;
}

/** Formats a number, or a dash for what wasn't measured. */
export const numberOrDash = (value: number | null, digits = 0, unit = ""): string =>
  value === null ? "-" : `${formatNumber(value, digits)}${unit}`;

/** The number alone, without its unit. */
export const formatKm = (metres: number): string => formatNumber(metres / 1000, metres < 100_000 ? 1 : 0);
/** The number alone, without its unit. */
export const formatKmh = (speedMs: number): string => formatNumber(speedMs * 3.6, 1);

export function formatDateTime(timeMs: number, withTime = true): string {
  const day = formatDate(timeMs, { weekday: "short", day: "numeric", month: "short", year: "numeric" });
  return withTime ? `${day}, ${formatDate(timeMs, { hour: "2-digit", minute: "2-digit" })}` : day;
}

export const formatShortDate = (timeMs: number): string => formatDate(timeMs, { day: "numeric", month: "short" });

/** The name of a duration at which bests are compared: "5 s", "20 min". */
export const durationLabel = (seconds: number): string =>
  seconds < 60 ? `${seconds} s` : `${roundTo(seconds / 60)} min`;

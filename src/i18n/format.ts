import { currentLocale } from "./language";

const numberFormats = new Map<string, Intl.NumberFormat>();

/** Formats a number with exactly `digits` decimals, in the style of the current language. */
export function formatNumber(value: number, digits = 0): string {
  const locale = currentLocale();
  const name = `${locale}${digits}`;
  let format = numberFormats.get(name);
  if (!format) {
    format = new Intl.NumberFormat(locale, { minimumFractionDigits: digits, maximumFractionDigits: digits });
    numberFormats.set(name, format);
  }
  // Left alone, the formatter shows 1.005 as 1.01, although the number is a little less, and −0.4 as "-0".
  return format.format(Number(value.toFixed(digits)) + 0);
}

const dateFormats = new Map<string, Intl.DateTimeFormat>();

/** Formats a date with the given fields, such as `{ weekday: "short", hour: "2-digit", minute: "2-digit" }`. */
export function formatDate(date: Date | number, fields: Intl.DateTimeFormatOptions): string {
  const locale = currentLocale();
  // A format keeps the time zone that it was made in, and riders travel.
  const name = `${locale}${new Date().getTimezoneOffset()}${JSON.stringify(fields)}`;
  let format = dateFormats.get(name);
  if (!format) {
    format = new Intl.DateTimeFormat(locale, fields);
    dateFormats.set(name, format);
  }
  return format.format(date);
}

/** A duration as a clock shows it: 0:59, 12:07, 1:02:05. */
export function formatElapsed(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  const twoDigits = (value: number) => String(value).padStart(2, "0");
  const [hours, minutes, rest] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, twoDigits(whole % 60)];
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${rest}` : `${minutes}:${rest}`;
}

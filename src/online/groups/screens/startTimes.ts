import { parseDateInput } from "../../../ui/navigation/dateInput";

export { startInWindow } from "../protocol/rides";

const minuteMs = 60_000;
const halfHourMs = 30 * minuteMs;

const twoDigits = (value: number) => String(value).padStart(2, "0");

/** Local date and time in the form that a `datetime-local` field has. */
export function localDateTimeText(timeMs: number): string {
  const time = new Date(timeMs);
  const date = [
    String(time.getFullYear()).padStart(4, "0"),
    twoDigits(time.getMonth() + 1),
    twoDigits(time.getDate()),
  ].join("-");
  return `${date}T${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
}

/**
 * Reads the text of a `datetime-local` field; undefined for a time that no clock will ever show: 30 February, or an
 * hour that is skipped in spring.
 */
export function parseLocalDateTime(text: string): number | undefined {
  const typed = text.slice(0, 16);
  const timeMs = parseDateInput("datetime-local", typed)?.getTime();
  return timeMs !== undefined && localDateTimeText(timeMs) === typed ? timeMs : undefined;
}

/** The first full half hour, on the rider's own clock, that leaves half an hour to get ready. */
export function nextHalfHourStart(nowMs: number): number {
  const aheadMs = new Date(nowMs).getTimezoneOffset() * minuteMs;
  return Math.ceil((nowMs + halfHourMs - aheadMs) / halfHourMs) * halfHourMs + aheadMs;
}

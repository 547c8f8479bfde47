import type { Direction } from "./geometry";

export type DateKind = "date" | "time" | "datetime-local";
export type Step = Direction | "more" | "less";
export interface DateStep {
  unit: "day" | "minute";
  amount: number;
}

const forms: Record<DateKind, RegExp> = {
  date: /^(?<year>\d{4})-(?<month>\d{2})-(?<day>\d{2})$/,
  time: /^(?<hour>\d{2}):(?<minute>\d{2})/,
  "datetime-local": /^(?<year>\d{4})-(?<month>\d{2})-(?<day>\d{2})T(?<hour>\d{2}):(?<minute>\d{2})/,
};

/** The moment that a field's text means; a time alone lies on 1 January 2000. */
export function parseDateInput(kind: DateKind, text: string): Date | undefined {
  const found = forms[kind].exec(text)?.groups;
  if (!found) return undefined;
  const { year = 2000, month = 1, day = 1, hour = 0, minute = 0 } = found;
  return new Date(Number(year), Number(month) - 1, Number(day), Number(hour), Number(minute));
}

function dateText(kind: DateKind, date: Date): string {
  const two = (value: number) => String(value).padStart(2, "0");
  const day = `${String(date.getFullYear()).padStart(4, "0")}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  const time = `${two(date.getHours())}:${two(date.getMinutes())}`;
  return { date: day, time, "datetime-local": `${day}T${time}` }[kind];
}

/**
 * What a press changes: left and right the day, up and down the week or, where there is one, the clock. In a field for
 * a time alone, every press changes the clock.
 */
export function dateStep(kind: DateKind, step: Step): DateStep {
  const sign = step === "up" || step === "right" || step === "more" ? 1 : -1;
  const sideways = step === "left" || step === "right";
  if (kind === "date") return { unit: "day", amount: sign * (sideways ? 1 : 7) };
  if (kind === "datetime-local" && sideways) return { unit: "day", amount: sign };
  return { unit: "minute", amount: sign * (step === "more" || step === "less" ? 60 : 15) };
}

/** The field's text one step on, never past `min` or `max`. An empty field starts at `min`, else now. */
export function stepDateInput(
  kind: DateKind,
  value: string,
  unit: DateStep["unit"],
  amount: number,
  min: string,
  max: string,
  now: Date,
): string {
  const [earliest, latest] = [parseDateInput(kind, min), parseDateInput(kind, max)];
  const moved = new Date(parseDateInput(kind, value) ?? earliest ?? now);
  if (kind === "time") moved.setFullYear(2000, 0, 1);
  if (unit === "day") {
    moved.setDate(moved.getDate() + amount);
  } else {
    const size = Math.abs(amount);
    const minutes = moved.getHours() * 60 + moved.getMinutes();
    const target = amount > 0 ? (Math.floor(minutes / size) + 1) * size : (Math.ceil(minutes / size) - 1) * size;
    moved.setMinutes(moved.getMinutes() + target - minutes);
  }
  if (earliest && moved < earliest) return dateText(kind, earliest);
  if (latest && moved > latest) return dateText(kind, latest);
  return dateText(kind, moved);
}

import type { DeviceLogEntry } from "../../core/deviceLog";

/**
 * Time of day in UTC, so that logs from anywhere can be laid side by side. `end` is 19 for seconds, 23 for
 * milliseconds.
 */
const clock = (t: number, end: number) => new Date(t).toISOString().slice(11, end);

/** One entry as the log shows it, such as "07:05:09 Trainer: ERG 200 W 05 c8 00". */
export const logLine = ({ t, source, text }: DeviceLogEntry): string => `${clock(t, 19)} ${source}: ${text}`;

/** The log for the clipboard, with milliseconds and directions. */
export const logText = (entries: readonly DeviceLogEntry[]): string =>
  entries.map(({ t, dir, source, text }) => `${clock(t, 23)} ${dir.padEnd(5)} ${source}: ${text}`).join("\n");

import type { DeviceLogEntry } from "../../core/deviceLog";

/** In universal time, so that logs from anywhere can be laid side by side. */
const clock = (t: number, end: number) => new Date(t).toISOString().slice(11, end);

/** "07:05:09 Trainer: ERG 200 W 05 c8 00" */
export const logLine = ({ t, source, text }: DeviceLogEntry): string => `${clock(t, 19)} ${source}: ${text}`;

/** For the clipboard, with milliseconds and directions. */
export const logText = (entries: readonly DeviceLogEntry[]): string =>
  entries.map(({ t, dir, source, text }) => `${clock(t, 23)} ${dir.padEnd(5)} ${source}: ${text}`).join("\n");

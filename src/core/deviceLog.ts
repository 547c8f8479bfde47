import { asBytes } from "./bytes";
import { Emitter } from "./emitter";

export interface DeviceLogEntry {
  /** Wall clock in ms. */
  t: number;
  dir: "in" | "out" | "info" | "error";
  /** A short German name: "Trainer", "Puls". */
  source: string;
  text: string;
}

const mostEntries = 400;
const entries: DeviceLogEntry[] = [];

export const deviceLogChanged = new Emitter<DeviceLogEntry>();

/**
 * Adds to the log that riders can read: changes of connections, commands with their answers, what controllers send, and
 * faults. Measured values aren't in it.
 */
export function logDevice(dir: DeviceLogEntry["dir"], source: string, text: string): void {
  const entry = { t: Date.now(), dir, source, text };
  entries.push(entry);
  if (entries.length > mostEntries) entries.shift();
  deviceLogChanged.emit(entry);
}

export function logDeviceBytes(
  dir: DeviceLogEntry["dir"],
  source: string,
  label: string,
  bytes: ArrayBufferView,
): void {
  logDevice(dir, source, `${label} ${hexText(bytes)}`);
}

/** Oldest first. */
export const deviceLogEntries = (): DeviceLogEntry[] => [...entries];

/** Bytes in hexadecimal form: 1 and 171 give "01 ab". */
export function hexText(bytes: ArrayBufferView): string {
  return Array.from(asBytes(bytes), (byte) => byte.toString(16).padStart(2, "0")).join(" ");
}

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

/** Everything that devices send, get, report and fail at, for the rider's eyes. */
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

/** The bytes 1 and 171 read "01 ab". */
export function hexText(bytes: ArrayBufferView): string {
  return Array.from(asBytes(bytes), (byte) => byte.toString(16).padStart(2, "0")).join(" ");
}

import { expect, it } from "vitest";
import {
  deviceLogChanged,
  deviceLogEntries,
  hexText,
  logDevice,
  logDeviceBytes,
  type DeviceLogEntry,
} from "./deviceLog";

it("keeps the last 400 entries and tells of each", () => {
  const heard: DeviceLogEntry[] = [];
  const stop = deviceLogChanged.on((entry) => {
    heard.push(entry);
  });
  for (let i = 0; i <= 400; i++) logDevice("info", "Test", `line ${i}`);
  logDeviceBytes("out", "Trainer", "Start", Uint8Array.of(7));
  stop();
  const entries = deviceLogEntries();
  expect([entries.length, entries[0].text, entries[399].text]).toEqual([400, "line 2", "Start 07"]);
  expect(heard.slice(-400)).toEqual(entries);
});

it("writes exactly the bytes that a view shows", () => {
  const buffer = Uint8Array.of(9, 1, 171, 9).buffer;
  expect([hexText(new DataView(buffer, 1, 2)), hexText(new Uint8Array())]).toEqual(["01 ab", ""]);
});

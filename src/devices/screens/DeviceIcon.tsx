import type { DeviceKind } from "../foundDevices";

const shapes: Readonly<Record<DeviceKind, string>> = {
  // A wheel in its stand
  trainer: "M13 2.5a8 8 0 1 1 0 16 8 8 0 0 1 0-16M13 10.5L6.5 23.5M13 10.5L19.5 23.5M3.5 23.5h19",
  controller:
    "M8 7h10a5 5 0 0 1 5 5l.6 4.6a2.9 2.9 0 0 1-5.2 2.1L16.6 16H9.4l-1.8 2.7a2.9 2.9 0 0 1-5.2-2.1L3 12a5 5 0 0 1 5-5M9 9.8v3.4M7.3 11.5h3.4M17.6 10.2v.01M16 12.8v.01",
  hr: "M13 21.5C6 17 3.2 13.3 3.2 9.6A5.1 5.1 0 0 1 13 7.7a5.1 5.1 0 0 1 9.8 1.9c0 3.7-2.8 7.4-9.8 11.9z",
  cadence: "M21.5 13a8.5 8.5 0 1 1-2.6-6.1M19.4 2.6v4.6h-4.6",
};

export function DeviceIcon({ kind }: { kind: DeviceKind }) {
  return (
    <svg className="device-icon" viewBox="0 0 26 26" width="26" height="26" aria-hidden="true">
      <path d={shapes[kind]} />
    </svg>
  );
}

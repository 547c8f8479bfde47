import type { DeviceState } from "../../core/records";

const looks: Partial<Record<DeviceState, string>> = { connected: " ok", error: " bad", idle: "" };

export const StatusDot = ({ state }: { state: DeviceState }) => (
  <span className={`dot${looks[state] ?? " warn"}`} aria-hidden="true" />
);

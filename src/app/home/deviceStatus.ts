import type { DeviceDriver, DeviceState } from "../../core/records";

type Device = Pick<DeviceDriver, "state">;
interface Devices { trainer: Device | null; heartRate: Device | null; controllers: readonly Device[]; live: { heartRateBpm: number | null } }

export interface DeviceStatus { trainer: DeviceState; pulse: DeviceState; controller: DeviceState; controllerCount: number }

/** Without a strap, the pulse may come from the trainer. One controller of two asks for attention; while they are still connecting, there is nothing to say. */
export function deviceStatus({ trainer, heartRate, controllers, live }: Devices): DeviceStatus {
  const controllerCount = controllers.filter(({ state }) => state === "connected").length;
  return {
    trainer: trainer?.state ?? "idle",
    pulse: heartRate?.state ?? (live.heartRateBpm === null ? "idle" : "connected"),
    controller: controllerCount >= 2 ? "connected" : controllerCount === 1 ? "reconnecting" : "idle",
    controllerCount,
  };
}

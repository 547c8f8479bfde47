import type { DeviceDriver, DeviceState } from "../../core/records";

interface Devices { trainer: Pick<DeviceDriver, "state"> | null; heartRate: Pick<DeviceDriver, "state"> | null; controllers: readonly Pick<DeviceDriver, "state">[] }

export interface DeviceStatus { trainer: DeviceState; strap: DeviceState; controller: DeviceState; controllerCount: number }

/** One controller of two asks for attention; while they are still connecting, there is nothing to say. */
export function deviceStatus({ trainer, heartRate, controllers }: Devices): DeviceStatus {
  const controllerCount = controllers.filter(({ state }) => state === "connected").length;
  return {
    trainer: trainer?.state ?? "idle",
    strap: heartRate?.state ?? "idle",
    controller: controllerCount >= 2 ? "connected" : controllerCount === 1 ? "reconnecting" : "idle",
    controllerCount,
  };
}

import type { DeviceDriver, DeviceState } from "../../core/records";

type Device = Pick<DeviceDriver, "state">;
interface Devices {
  trainer: Device | null;
  heartRate: Device | null;
  controllers: readonly Device[];
}

export interface DeviceStatus {
  trainer: DeviceState;
  pulse: DeviceState;
  controller: DeviceState;
  controllerCount: number;
}

/**
 * How each kind of device is doing. One controller of two counts as "reconnecting", which asks for attention; none
 * counts as "idle", even while some are connecting.
 */
export function deviceStatus({ trainer, heartRate, controllers }: Devices): DeviceStatus {
  const controllerCount = controllers.filter(({ state }) => state === "connected").length;
  return {
    trainer: trainer?.state ?? "idle",
    pulse: heartRate?.state ?? "idle",
    controller: controllerCount >= 2 ? "connected" : controllerCount === 1 ? "reconnecting" : "idle",
    controllerCount,
  };
}

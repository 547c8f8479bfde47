import { Emitter } from "../../core/emitter";
import type { HeartRateDriver } from "../../core/records";
import type { Bluetooth } from "../bluetooth/bluetooth";
import type { DeviceLink } from "../bluetooth/deviceLink";
import { heartRateUuids } from "../bluetooth/uuids";
import { LinkedDriver } from "../linkedDriver";
import { parseHeartRate } from "./measurements";

export class HeartRateStrap extends LinkedDriver implements HeartRateDriver {
  readonly onBpm = new Emitter<number>();
  protected readonly source = "Puls";

  constructor(deviceId: string, name: string, through?: Bluetooth) {
    super(deviceId, name, { retryMs: 3000, logsLoss: false }, through);
  }

  protected async setUp(link: DeviceLink): Promise<void> {
    await link.subscribe(heartRateUuids.service, heartRateUuids.measurement, "Puls", (message) => {
      const bpm = parseHeartRate(message);
      if (bpm !== null) this.onBpm.emit(bpm);
    });
    this.log("info", `verbunden mit ${this.name}`);
  }
}

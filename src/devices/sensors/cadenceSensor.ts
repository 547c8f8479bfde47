import { Emitter } from "../../core/emitter";
import type { CadenceDriver } from "../../core/records";
import type { Bluetooth } from "../bluetooth/bluetooth";
import type { DeviceLink } from "../bluetooth/deviceLink";
import { cscUuids, cyclingPowerUuids } from "../bluetooth/uuids";
import { LinkedDriver } from "../linkedDriver";
import { parseCsc, parseCyclingPower } from "./measurements";
import { crankCounter } from "./revCounter";

/** Counts the crank's turns: a cadence sensor, or a power meter used as one. */
export class CadenceSensor extends LinkedDriver implements CadenceDriver {
  readonly onRpm = new Emitter<number>();
  protected readonly source = "Trittsensor";
  readonly #crank = crankCounter();

  constructor(deviceId: string, name: string, through?: Bluetooth) {
    super(deviceId, name, { retryMs: 3000, logsLoss: false }, through);
  }

  protected async setUp(link: DeviceLink): Promise<void> {
    this.#crank.reset();
    const services = await link.services();
    const source = [
      { ...cscUuids, parse: parseCsc },
      { ...cyclingPowerUuids, parse: parseCyclingPower },
    ].find(({ service }) => services.has(service));
    if (!source) throw new Error("Keine Trittfrequenz gefunden.");
    await link.subscribe(source.service, source.measurement, "Trittsensor", (message) => {
      const crank = source.parse(message)?.crank;
      if (crank) this.onRpm.emit(Math.round(this.#crank.update(crank, Date.now())));
    });
    this.log("info", `verbunden mit ${this.name}`);
  }
}

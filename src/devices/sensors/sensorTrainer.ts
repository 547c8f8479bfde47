import { Emitter } from "../../core/emitter";
import type { SendResult, TrainerDriver, TrainerSample } from "../../core/records";
import type { Bluetooth } from "../bluetooth/bluetooth";
import type { DeviceLink } from "../bluetooth/deviceLink";
import { cscUuids, cyclingPowerUuids, deviceInfoUuids } from "../bluetooth/uuids";
import { LinkedDriver } from "../linkedDriver";
import { deviceText } from "../trainer/trainerInfo";
import { parseCsc, parseCyclingPower, type Revolutions } from "./measurements";
import { crankCounter, wheelCounter, wheelSpeedKmh } from "./revCounter";

const kinds = [
  { name: "Leistungsmesser", ...cyclingPowerUuids, wheelTicksPerS: 2048, parse: parseCyclingPower },
  { name: "Trittsensor", ...cscUuids, wheelTicksPerS: 1024, parse: parseCsc },
];

/** A power meter, or a speed and cadence sensor, in place of a trainer. It only measures. */
export class SensorTrainer extends LinkedDriver implements TrainerDriver {
  readonly kind = "sensor";
  readonly onSample = new Emitter<TrainerSample>();
  info: Record<string, string> = {};
  protected readonly source = "Sensor";
  readonly #crank = crankCounter();
  #wheel = wheelCounter(2048);

  constructor(deviceId: string, name: string, through?: Bluetooth) {
    super(deviceId, name, { retryMs: 2500, logsLoss: true }, through);
  }

  async send(): Promise<SendResult> {
    return { ok: false, ackMs: 0, text: "nur Messung" };
  }

  protected async setUp(link: DeviceLink): Promise<void> {
    this.#crank.reset();
    const services = await link.services();
    await this.#readMaker(link);
    const kind = kinds.find(({ service }) => services.has(service));
    if (!kind) throw new Error("Weder Leistung noch Trittfrequenz gefunden.");
    this.info["Art"] = kind.name;
    this.#wheel = wheelCounter(kind.wheelTicksPerS);
    await link.subscribe(kind.service, kind.measurement, "Sensor", (message) => {
      const measured: (Revolutions & { powerW?: number }) | null = kind.parse(message);
      if (measured) this.#measure(measured);
    });
    this.log("info", `verbunden mit ${this.name} (${kind.name})`);
  }

  async #readMaker(link: DeviceLink): Promise<void> {
    try {
      this.info.Hersteller = deviceText(
        await link.read(deviceInfoUuids.service, deviceInfoUuids.manufacturer, "Hersteller"),
      );
    } catch {
      // Many sensors don't name their maker. Only a lost link is a failure.
      link.check();
    }
  }

  #measure({ powerW, crank, wheel }: Revolutions & { powerW?: number }): void {
    const t = Date.now();
    const sample: TrainerSample = { t };
    if (powerW !== undefined) sample.powerW = Math.max(0, powerW);
    if (crank) sample.cadenceRpm = Math.round(this.#crank.update(crank, t));
    if (wheel) sample.speedKmh = wheelSpeedKmh(this.#wheel.update(wheel, t));
    this.onSample.emit(sample);
  }
}

import { logDeviceBytes } from "../../core/deviceLog";
import { Emitter } from "../../core/emitter";
import type { SendResult, TrainerCommand, TrainerDriver, TrainerSample } from "../../core/records";
import { freeRideCommand } from "../../core/trainer/commands";
import type { Bluetooth } from "../bluetooth/bluetooth";
import type { DeviceLink, Order } from "../bluetooth/deviceLink";
import { OperationQueue } from "../bluetooth/operationQueue";
import { errorText } from "../bluetooth/timeout";
import { cscUuids, cyclingPowerUuids, ftmsUuids } from "../bluetooth/uuids";
import { LinkedDriver, SilentSetUp } from "../linkedDriver";
import { parseCsc, parseCyclingPower } from "../sensors/measurements";
import { ControlPoint } from "./controlPoint";
import { FtmsCadence } from "./ftmsCadence";
import { encodeCommand, ftmsResultText } from "./ftmsMessages";
import { parseIndoorBikeData } from "./indoorBikeData";
import { trainerInfo } from "./trainerInfo";

const crankSources = [
  { ...cyclingPowerUuids, parse: parseCyclingPower },
  { ...cscUuids, parse: parseCsc },
];

/**
 * The last command before the link is closed: a flat road. The trainer keeps to it when nobody is connected any more,
 * so it has to be easy.
 */
const letGo: Order = {
  service: ftmsUuids.service,
  characteristic: ftmsUuids.controlPoint,
  ...encodeCommand(freeRideCommand),
};

/**
 * Error messages of platforms for a trainer that has no control point, or none that the program may use. After any
 * other error, the next attempt may go better.
 */
const isMissing = /not (found|supported|permitted|authorized)|no (services|characteristics) matching/i;

/** A smart trainer that speaks the standard Fitness Machine Service. */
export class FtmsTrainer extends LinkedDriver implements TrainerDriver {
  readonly kind = "ftms";
  readonly onSample = new Emitter<TrainerSample>();
  info: Record<string, string> = {};
  protected readonly source = "Trainer";
  readonly #sends = new OperationQueue();
  readonly #cadence = new FtmsCadence();
  /** Null while the trainer only measures. */
  #control: ControlPoint | null = null;
  /**
   * Whether the control point gave no answer when it was last opened. After a second time, the trainer is only asked
   * for its values.
   */
  #wasSilent = false;

  constructor(deviceId: string, name: string, through?: Bluetooth) {
    super(deviceId, name, { retryMs: 2500, logsLoss: true }, through);
  }

  send(command: TrainerCommand): Promise<SendResult> {
    return this.#sends.run(() => this.#send(command));
  }

  protected async setUp(link: DeviceLink): Promise<void> {
    this.#cadence.reset();
    this.info = {};
    this.log("info", `verbunden mit ${this.name}`);
    await this.#readInfo(link);
    await this.#openControl(link);
    await link
      .subscribe(ftmsUuids.service, ftmsUuids.indoorBikeData, "Messwerte", (message) => this.#measure(message))
      .catch((error: unknown) => {
        // A treadmill or a rower speaks the same standard, without a bike's values.
        throw /no characteristics matching|characteristic not found/i.test(errorText(error))
          ? new Error("Weder Leistung noch Trittfrequenz gefunden.")
          : error;
      });
    this.log("info", "Messwerte abonniert");
    await this.#watchStatus(link);
    await this.#watchCrank(link);
    await this.#control?.takeControl().catch((error: unknown) => {
      link.check();
      this.log("error", errorText(error));
    });
  }

  /** Also for a trainer that refuses control now: it may have taken a command before. */
  protected override lastOrder(): Order | null {
    return "Steuerung" in this.info ? null : letGo;
  }

  protected override tearDown(): void {
    this.#control?.close();
    this.#control = null;
  }

  async #send(command: TrainerCommand): Promise<SendResult> {
    if (this.state !== "connected") return { ok: false, ackMs: 0, text: "nicht verbunden" };
    const control = this.#control;
    if (!control) return { ok: false, ackMs: 0, text: "nur Messung" };
    const { bytes, label } = encodeCommand(command);
    try {
      await control.takeControl();
      const askedAt = performance.now();
      const answer = await control.command(label, bytes);
      const ackMs = Math.round(performance.now() - askedAt);
      return { ok: answer?.ok ?? false, ackMs, text: answer ? ftmsResultText(answer.result) : "keine Antwort" };
    } catch (error) {
      const text = errorText(error);
      this.log("error", text);
      return { ok: false, ackMs: 0, text };
    }
  }

  async #readInfo(link: DeviceLink): Promise<void> {
    for (const { label, service, characteristic, text } of trainerInfo) {
      try {
        const found = text(await link.read(service, characteristic, label));
        if (found === null) throw new Error("zu kurz");
        this.info[label] = found;
      } catch (error) {
        link.check();
        this.log("info", `${label} nicht lesbar: ${errorText(error)}`);
      }
    }
  }

  async #openControl(link: DeviceLink): Promise<void> {
    const control = new ControlPoint(link, this.source);
    try {
      await control.listen();
      await link.writeOnPageEnd(letGo);
      this.#control = control;
      this.#wasSilent = false;
    } catch (error) {
      link.check();
      const text = errorText(error);
      if (!this.#wasSilent && !isMissing.test(text)) {
        this.#wasSilent = true;
        throw new SilentSetUp(text);
      }
      this.info["Steuerung"] = "nein";
      this.log("error", `kein Control Point, nur Messwerte: ${text}`);
    }
  }

  async #watchStatus(link: DeviceLink): Promise<void> {
    try {
      await link.subscribe(ftmsUuids.service, ftmsUuids.machineStatus, "Status", (message) =>
        logDeviceBytes("in", this.source, "Status", message),
      );
    } catch {
      link.check();
      this.log("info", "kein Maschinenstatus");
    }
  }

  async #watchCrank(link: DeviceLink): Promise<void> {
    for (const { service, measurement, parse } of crankSources) {
      try {
        await link.subscribe(service, measurement, "Kurbeldaten", (message) => {
          const crank = parse(message)?.crank;
          const now = Date.now();
          const cadenceRpm = crank && this.#cadence.fromCrank(crank, now);
          if (cadenceRpm !== undefined) this.onSample.emit({ t: now, cadenceRpm });
        });
        this.log("info", "Kurbeldaten abonniert (Rückfall Trittfrequenz)");
        return;
      } catch {
        link.check();
      }
    }
  }

  #measure(message: Uint8Array<ArrayBuffer>): void {
    const data = parseIndoorBikeData(message);
    if (!data) return;
    const { powerW, speedKmh, resistanceLevel, heartRateBpm } = data;
    const t = Date.now();
    this.onSample.emit({
      t,
      powerW,
      speedKmh,
      resistanceLevel,
      heartRateBpm,
      cadenceRpm: this.#cadence.fromFtms(data.cadenceRpm, t),
    });
  }
}

import { Emitter } from "../../core/emitter";
import { clamp } from "../../core/numbers";
import type {
  ButtonEvent,
  ControllerAdvert,
  ControllerDriver,
  ControllerSide,
  ControllerSnapshot,
} from "../../core/records";
import { sleep } from "../../core/sleep";
import type { Bluetooth } from "../bluetooth/bluetooth";
import type { DeviceLink } from "../bluetooth/deviceLink";
import { errorText } from "../bluetooth/timeout";
import { batteryUuids } from "../bluetooth/uuids";
import { LinkedDriver } from "../linkedDriver";
import { unknownController } from "./advert";
import { ControllerChannel } from "./controllerChannel";
import type { ControllerMessage } from "./controllerMessage";
import { HeldButtons } from "./heldButtons";
import { hapticPulse } from "./protocol";

const pulseMs = 250;
const mostPulses = 6;
const pauseMs = 220;
const batteryMs = 4000;
const sideLetters = { left: "L", right: "R", unknown: "?" };

/** One controller on the handlebar, connected over Bluetooth. */
export class HandlebarController extends LinkedDriver implements ControllerDriver {
  readonly kind = "zwiftplay";
  readonly advert: ControllerAdvert;
  readonly onButton = new Emitter<ButtonEvent>();
  readonly onSnapshot = new Emitter<ControllerSnapshot>();
  readonly onBattery = new Emitter<number>();
  side: ControllerSide;
  battery: number | null = null;
  /** Whether the last connection was encrypted; empty before the first. */
  mode: "" | "klar" | "verschlüsselt" = "";
  readonly #held = new HeldButtons((button, down) => this.onButton.emit({ button, down, side: this.side }));
  #channel: ControllerChannel | undefined;

  constructor(deviceId: string, name: string, advert: ControllerAdvert = unknownController, through?: Bluetooth) {
    super(deviceId, name, { retryMs: 2500, logsLoss: true, retryFirstMs: 5000 }, through);
    this.advert = advert;
    this.side = advert.side;
  }

  get source(): string {
    return `Controller ${sideLetters[this.side]}`;
  }

  async vibrate(durationMs = pulseMs): Promise<void> {
    const channel = this.#channel;
    const pulses = clamp(Math.round(durationMs / pulseMs), 1, mostPulses);
    try {
      for (let i = 0; i < pulses; i++) {
        if (i > 0) await sleep(pauseMs);
        if (!channel || channel !== this.#channel || this.state !== "connected") return;
        await channel.send("Vibration", hapticPulse);
      }
    } catch (error) {
      this.log("error", errorText(error));
    }
  }

  protected async setUp(link: DeviceLink): Promise<void> {
    const channel = (this.#channel = new ControllerChannel(link, this, (message) => this.#onMessage(message)));
    await channel.listen();
    await this.#watchBattery(link);
    await channel.greet();
    this.mode = channel.mode;
  }

  protected override tearDown(): void {
    this.#channel?.close();
    this.#channel = undefined;
    this.#held.releaseAll();
  }

  #onMessage(message: ControllerMessage): void {
    if (message.kind === "battery") this.#setBattery(message.percent);
    if (message.kind === "keys") this.#applyKeys(message.snapshot);
  }

  #applyKeys({ side, pressed, analogLR, analogUD }: ControllerSnapshot): void {
    if (side !== "unknown" && side !== this.side) {
      this.side = side;
      this.onState.emit(this.state);
    }
    this.#held.update(pressed);
    // A press may have removed this controller.
    if (!this.#channel) return;
    this.onSnapshot.emit({ side: this.side, pressed, analogLR, analogUD });
  }

  async #watchBattery(link: DeviceLink): Promise<void> {
    const take = ([percent]: Uint8Array) => {
      if (percent !== undefined) this.#setBattery(percent);
    };
    const { service, level } = batteryUuids;
    try {
      take(await link.read(service, level, "Akku"));
      await link.subscribe(service, level, "Akku", take, batteryMs);
    } catch {
      // Not every controller has a battery service; some report the level among their key messages.
    }
  }

  #setBattery(percent: number): void {
    if (percent > 100 || percent === this.battery) return;
    this.battery = percent;
    this.onBattery.emit(percent);
  }
}

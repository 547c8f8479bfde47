import { logDevice, logDeviceBytes } from "../core/deviceLog";
import { Emitter } from "../core/emitter";
import type { DeviceDriver, DeviceState } from "../core/records";
import { bluetooth, type Bluetooth } from "./bluetooth/bluetooth";
import type { DeviceLink, Order } from "./bluetooth/deviceLink";
import { errorText, withTimeout } from "./bluetooth/timeout";

export interface RetryRules {
  /** Between a loss and the next attempt, and between attempts. */
  retryMs: number;
  logsLoss: boolean;
  /** Also tries again after a failed first connect, this often. */
  retryFirstMs?: number;
}

/** Thrown by `setUp` for a device that connected and then fell silent. Over a new link it may answer. */
export class SilentSetUp extends Error {}

/** Long enough for a slow device that is still busy with the order before. */
const farewellMs = 5000;

/** The life of every Bluetooth device: opened, lost, opened again, closed. One opening runs at a time. */
export abstract class LinkedDriver implements DeviceDriver {
  readonly onState = new Emitter<DeviceState>();
  readonly deviceId: string;
  readonly name: string;
  readonly #rules: RetryRules;
  readonly #bluetooth: Bluetooth;
  #state: DeviceState = "idle";
  /** The link in use or being opened. */
  #link: DeviceLink | undefined;
  #opening: Promise<void> = Promise.resolve();
  #retry: ReturnType<typeof setTimeout> | undefined;

  constructor(deviceId: string, name: string, rules: RetryRules, through: Bluetooth = bluetooth) {
    this.deviceId = deviceId;
    this.name = name;
    this.#rules = rules;
    this.#bluetooth = through;
  }

  get state(): DeviceState {
    return this.#state;
  }

  /** Resolves when connected, and also when `disconnect` ends the attempt. */
  connect(): Promise<void> {
    if (this.#link) return this.#opening;
    clearTimeout(this.#retry);
    const opening = (this.#opening = this.#open({ again: true }).catch((error: unknown) => {
      this.log("error", errorText(error));
      if (this.#rules.retryFirstMs) this.#retryEvery(this.#rules.retryFirstMs);
      this.#setState("error");
      throw error;
    }));
    this.#setState("connecting");
    return opening;
  }

  /** From now on nothing is heard of the device. Resolves once it has heard its farewell. */
  async disconnect(): Promise<void> {
    clearTimeout(this.#retry);
    const order = this.#link?.isOpen ? this.lastOrder() : null;
    const farewell = order && this.#sayFarewell(order);
    if (farewell) this.#bluetooth.letGo(this.deviceId, farewell);
    this.#drop();
    if (this.#state !== "idle") this.#setState("idle");
    await farewell;
  }

  /** The name of this device in the traffic log. */
  protected abstract readonly source: string;

  /** Everything between the connect and the first use. Runs for every new link. */
  protected abstract setUp(link: DeviceLink): Promise<void>;

  /** What the device has to hear before it is let go. Asked for while the link is open. */
  protected lastOrder(): Order | null {
    return null;
  }

  /** The link is gone, for whatever reason, or was never opened. */
  protected tearDown(): void {}

  protected log(dir: "info" | "error", text: string): void {
    logDevice(dir, this.source, text);
  }

  /** Comes last in every step: whoever hears of it may disconnect at once. */
  #setState(state: DeviceState): void {
    this.#state = state;
    this.onState.emit(state);
  }

  /** Has a share of its own in the link: what else is under way ends at once, so that nothing can be heard after this. */
  async #sayFarewell({ service, characteristic, label, bytes }: Order): Promise<void> {
    const link = this.#bluetooth.link(this.deviceId);
    logDeviceBytes("out", this.source, label, bytes);
    try {
      await withTimeout(
        link.open().then(() => link.write(service, characteristic, label, bytes)),
        farewellMs,
        label,
      );
    } catch (error) {
      this.log("info", errorText(error));
    } finally {
      link.close();
    }
  }

  async #open({ again = false } = {}): Promise<void> {
    const link = (this.#link = this.#bluetooth.link(this.deviceId));
    try {
      await link.open();
      await this.setUp(link);
      // A tolerant step may have swallowed the loss.
      link.check();
    } catch (error) {
      if (this.#link !== link) return;
      this.#drop();
      if (again && error instanceof SilentSetUp) return this.#open();
      throw error;
    }
    link.onLost.on(() => this.#lose());
    this.#setState("connected");
  }

  #lose(): void {
    this.#drop();
    if (this.#rules.logsLoss) this.log("error", "Verbindung verloren, verbinde neu");
    this.#retryEvery(this.#rules.retryMs);
    this.#setState("reconnecting");
  }

  #retryEvery(ms: number): void {
    this.#retry = setTimeout(() => {
      this.#opening = this.#open();
      this.#opening.catch((error: unknown) => {
        this.log("error", `Neuverbindung: ${errorText(error)}`);
        this.#retryEvery(ms);
      });
    }, ms);
  }

  #drop(): void {
    const link = this.#link;
    if (!link) return;
    this.#link = undefined;
    link.close();
    this.tearDown();
  }
}

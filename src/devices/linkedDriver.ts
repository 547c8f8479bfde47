import { logDevice, logDeviceBytes } from "../core/deviceLog";
import { Emitter } from "../core/emitter";
import type { DeviceDriver, DeviceState } from "../core/records";
import { bluetooth, type Bluetooth } from "./bluetooth/bluetooth";
import type { DeviceLink, Order } from "./bluetooth/deviceLink";
import { errorText, withTimeout } from "./bluetooth/timeout";

export interface RetryRules {
  /** Time between a loss and the next attempt to connect, and between further attempts. */
  retryMs: number;
  logsLoss: boolean;
  /** If set, a failed first connect is tried again as well, at this interval. */
  retryFirstMs?: number;
}

/** Thrown by `setUp` for a device that connected and then fell silent. Over a new link it may answer. */
export class SilentSetUp extends Error {}

/**
 * Time for the last command before the link is closed: long enough for a slow device that is still busy with the
 * command before.
 */
const farewellMs = 5000;

/**
 * Base of all Bluetooth drivers: connects, connects again after a loss, and disconnects. Only one attempt runs at a
 * time.
 */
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

  /** From now on, nothing that the device sends is heard. Resolves once it has received its last command. */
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

  /** A last command that the device needs before it is let go, if any. Called while the link is open. */
  protected lastOrder(): Order | null {
    return null;
  }

  /** Called when the link is gone, for whatever reason, or could not be opened. */
  protected tearDown(): void {}

  protected log(dir: "info" | "error", text: string): void {
    logDevice(dir, this.source, text);
  }

  /** Call it last in every step: whoever hears of the new state may disconnect at once. */
  #setState(state: DeviceState): void {
    this.#state = state;
    this.onState.emit(state);
  }

  /**
   * Sends the last command over a share of its own in the link. The driver's share ends at once, with everything under
   * way, so that nothing can reach the device after this command.
   */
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
      // A step of `setUp` that tolerates failures may have hidden that the link was lost.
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

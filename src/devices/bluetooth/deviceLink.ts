import { asBytes, asDataView, type Bytes } from "../../core/bytes";
import { Disposer } from "../../core/disposer";
import { Emitter } from "../../core/emitter";
import { Lifetime } from "./lifetime";
import type { Operation, SharedLink } from "./sharedLink";

/** Bytes to write to one characteristic of a device. The label names them in the log and in error messages. */
export interface Order {
  service: string;
  characteristic: string;
  label: string;
  bytes: Bytes;
}

/**
 * One user's share in the connection to a device, which several drivers may use at once. It opens once: after its end,
 * ask for a new one. Whatever still waits for the device at the end fails.
 */
export class DeviceLink {
  /** Emitted when the device or the radio has ended the link, but never after `close`. */
  readonly onLost = new Emitter();
  readonly #join: (user: object) => SharedLink;
  readonly #farewell: () => Promise<void> | undefined;
  readonly #life = new Lifetime();
  readonly #owned = new Disposer();
  #shared: SharedLink | undefined;
  #hasOpened = false;

  constructor(join: (user: object) => SharedLink, farewell: () => Promise<void> | undefined) {
    this.#join = join;
    this.#farewell = farewell;
  }

  get isOpen(): boolean {
    return this.#hasOpened && !this.#life.isOver;
  }

  /** Throws the reason if the link has ended. */
  check(): void {
    this.#life.check();
  }

  async open(): Promise<void> {
    this.#life.check();
    const farewell = this.#farewell();
    if (farewell) await this.#life.bind(farewell);
    const shared = (this.#shared = this.#join(this));
    this.#owned.defer(() => shared.leave(this));
    this.#owned.defer(shared.onEnd.on((reason) => this.#end(reason)));
    await this.#life.bind(shared.opened);
    this.#hasOpened = true;
  }

  /** Ends this share at once, whatever is still running. */
  close(): void {
    this.onLost.clear();
    this.#end(new Error("Verbindung beendet"));
  }

  /** UUIDs of the device's services, each with those of its characteristics, all in lower case. */
  async services(): Promise<Map<string, string[]>> {
    // Browsers look up every characteristic by itself, and each answer may have to wait for a frame of the ride: hence
    // the long time-out.
    const services = await this.#run("Dienste", 20_000, (central, id) => central.getServices(id));
    return new Map(
      services.map(({ uuid, characteristics }) => [
        uuid.toLowerCase(),
        characteristics.map((one) => one.uuid.toLowerCase()),
      ]),
    );
  }

  async read(service: string, characteristic: string, label: string): Promise<Bytes> {
    const value = await this.#run(label, 4000, (central, id, options) =>
      central.read(id, service, characteristic, options),
    );
    return asBytes(value as DataView<ArrayBuffer>);
  }

  /** Resolves when the device has confirmed the bytes. */
  write(service: string, characteristic: string, label: string, bytes: Bytes): Promise<void> {
    return this.#run(label, 8000, (central, id, options) =>
      central.write(id, service, characteristic, asDataView(bytes), options),
    );
  }

  writeWithoutResponse(service: string, characteristic: string, label: string, bytes: Bytes): Promise<void> {
    return this.#run(label, 8000, (central, id, options) =>
      central.writeWithoutResponse(id, service, characteristic, asDataView(bytes), options),
    );
  }

  /**
   * Prepares bytes that are written if the page goes away while the link is open. By then it is too late to look up the
   * characteristic or to wait for an answer.
   */
  async writeOnPageEnd({ service, characteristic, label, bytes }: Order): Promise<void> {
    const write = await this.#run(label, 8000, (central, id) => central.holdLastWrite(id, service, characteristic));
    const leave = () => write(asDataView(bytes));
    globalThis.addEventListener?.("pagehide", leave);
    this.#owned.defer(() => globalThis.removeEventListener?.("pagehide", leave));
  }

  /** `onValue` gets the device's values in their order, until the link ends. */
  async subscribe(
    service: string,
    characteristic: string,
    label: string,
    onValue: (value: Bytes) => void,
    timeoutMs = 8000,
  ): Promise<void> {
    const shared = this.#opened();
    const feed = shared.feed(service, characteristic, label, timeoutMs);
    const stop = feed.onValue.on((value) => onValue(value));
    this.#owned.defer(stop);
    try {
      await this.#life.bind(feed.started);
    } catch (error) {
      stop();
      throw error;
    }
  }

  async #run<T>(label: string, timeoutMs: number, operation: Operation<T>): Promise<T> {
    const running = this.#opened().run(label, timeoutMs, (...place) => {
      this.#life.check();
      return operation(...place);
    });
    return this.#life.bind(running);
  }

  #opened(): SharedLink {
    this.#life.check();
    if (!this.#shared) throw new Error("nicht verbunden");
    return this.#shared;
  }

  #end(reason: Error): void {
    if (this.#life.isOver) return;
    this.#life.end(reason);
    this.#owned.dispose();
    this.onLost.emit();
    this.onLost.clear();
  }
}

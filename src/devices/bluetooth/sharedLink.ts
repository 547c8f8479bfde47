import { asBytes, type Bytes } from "../../core/bytes";
import { Emitter } from "../../core/emitter";
import type { Central } from "./central";
import { Lifetime } from "./lifetime";
import { OperationQueue } from "./operationQueue";
import { withTimeout } from "./timeout";

export type Operation<T> = (central: Central, deviceId: string, options: { timeout: number }) => Promise<T>;

interface Feed {
  started: Promise<void>;
  onValue: Emitter<Bytes>;
}

export interface LinkSetting {
  deviceId: string;
  ready: () => Promise<Central>;
  /** Settles when the device's link before this one has gone. */
  previous: Promise<unknown>;
  /** Queue of connection attempts: those that share it wait for each other. */
  connects: OperationQueue;
}

const connectMs = 15_000;
/**
 * How much longer the platform's own time-outs are than the program's, so that the rider reads the program's message.
 */
const platformExtraMs = 1000;
const optionsFor = (timeoutMs: number) => ({ timeout: timeoutMs + platformExtraMs });

/**
 * The one connection to a device, from the attempt to its end. All users of the device share it; the last to leave
 * closes it.
 */
export class SharedLink {
  readonly opened: Promise<void>;
  readonly onEnd = new Emitter<Error>();
  /** Settles when the platform has closed the connection. Only has a meaning once this link has ended. */
  gone: Promise<unknown> = Promise.resolve();
  readonly #setting: LinkSetting;
  readonly #life = new Lifetime();
  readonly #operations = new OperationQueue();
  readonly #feeds = new Map<string, Feed>();
  readonly #users = new Set<object>();
  /** Set once the platform has been asked to connect. */
  #central: Central | undefined;
  #connecting: Promise<void> | undefined;
  #wasLost = false;

  constructor(setting: LinkSetting) {
    this.#setting = setting;
    this.opened = this.#open();
    this.opened.catch((error: Error) => this.#close(error));
  }

  get isOver(): boolean {
    return this.#life.isOver;
  }

  join(user: object): void {
    this.#users.add(user);
  }

  leave(user: object): void {
    if (this.#users.delete(user) && this.#users.size === 0) this.#close(new Error("Verbindung beendet"));
  }

  /** Runs an operation after those before it. The time-out counts from its real start. */
  run<T>(label: string, timeoutMs: number, operation: Operation<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      const turn = this.#operations.run(async () => {
        this.#life.check();
        if (!this.#central) throw new Error("nicht verbunden");
        const running = this.#life.bind(operation(this.#central, this.#setting.deviceId, optionsFor(timeoutMs)));
        withTimeout(running, timeoutMs, label).then(resolve, reject);
        // Keeps the next operation waiting: until the platform has given up as well, it would refuse a new one.
        await withTimeout(running, timeoutMs + 2 * platformExtraMs, label);
      });
      turn.catch(reject);
    });
  }

  /** The values of a characteristic, shared by all users: the platform allows only one listener for each. */
  feed(service: string, characteristic: string, label: string, timeoutMs: number): Feed {
    const key = `${service} ${characteristic}`;
    const running = this.#feeds.get(key);
    if (running) return running;
    const onValue = new Emitter<Bytes>();
    const take = (value: DataView) => {
      if (!this.#life.isOver) onValue.emit(asBytes(value as DataView<ArrayBuffer>));
    };
    const started = this.run(label, timeoutMs, (central, deviceId, options) =>
      central.startNotifications(deviceId, service, characteristic, take, options),
    );
    started.catch(() => this.#feeds.delete(key));
    const feed = { started, onValue };
    this.#feeds.set(key, feed);
    return feed;
  }

  async #open(): Promise<void> {
    const { deviceId, ready, previous, connects } = this.#setting;
    const central = await ready();
    await previous;
    await connects.run(() => {
      this.#life.check();
      this.#central = central;
      this.#connecting = central.connect(deviceId, () => this.#lose(), optionsFor(connectMs));
      return withTimeout(this.#life.bind(this.#connecting), connectMs, "Verbindung");
    });
    this.#connecting = undefined;
    if (this.#wasLost) throw new Error("Verbindung verloren");
  }

  #lose(): void {
    this.#wasLost = true;
    // A refused connect reports a loss first, and then says better what went wrong.
    if (!this.#connecting) this.#end(new Error("Verbindung verloren"));
  }

  #close(reason: Error): void {
    if (this.#life.isOver) return;
    // Not through the queue: what runs there may take long, and a link that nobody wants must not stay.
    this.gone = Promise.allSettled([this.#central?.disconnect(this.#setting.deviceId), this.#connecting]);
    this.#end(reason);
  }

  #end(reason: Error): void {
    if (this.#life.isOver) return;
    this.#life.end(reason);
    this.onEnd.emit(reason);
    this.onEnd.clear();
  }
}

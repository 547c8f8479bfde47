import type { Bytes } from "../../core/bytes";
import { logDevice, logDeviceBytes } from "../../core/deviceLog";
import { Disposer } from "../../core/disposer";
import { Emitter } from "../../core/emitter";
import type { ControllerAdvert } from "../../core/records";
import type { DeviceLink } from "../bluetooth/deviceLink";
import { OperationQueue } from "../bluetooth/operationQueue";
import { afterListening, errorText } from "../bluetooth/timeout";
import { decodeControllerMessage, type ControllerMessage } from "./controllerMessage";
import { ControllerSession, createLocalKeys, type LocalKeys } from "./controllerSession";
import { controllerUuids, knownMessageIds, rideOnHello, rideOnKeyPrefix } from "./protocol";

export interface ChannelOwner {
  /** The controller's name in the traffic log. It changes with the side. */
  readonly source: string;
  readonly advert: ControllerAdvert;
}

const plainAnswerMs = 3000;
const keyAnswerMs = 4000;

/**
 * The talk with a controller over one connection: greeting, key exchange if the controller wants one, then its messages
 * in their order.
 */
export class ControllerChannel {
  readonly #link: DeviceLink;
  readonly #owner: ChannelOwner;
  readonly #onMessage: (message: ControllerMessage) => void;
  readonly #incoming = new OperationQueue();
  /** Emitted when the controller has answered, or the link has ended. */
  readonly #onNews = new Emitter();
  #service = "";
  #gotPlain = false;
  #keys: LocalKeys | undefined;
  #session: ControllerSession | undefined;

  constructor(link: DeviceLink, owner: ChannelOwner, onMessage: (message: ControllerMessage) => void) {
    this.#link = link;
    this.#owner = owner;
    this.#onMessage = onMessage;
    link.onLost.on(() => this.#onNews.emit());
  }

  get mode(): "klar" | "verschlüsselt" {
    return this.#session ? "verschlüsselt" : "klar";
  }

  async listen(): Promise<void> {
    this.#service = controllerService(await this.#link.services());
    await this.#subscribe(controllerUuids.syncTx, "Antwortkanal", (bytes) => this.#onAnswer(bytes));
    await this.#subscribe(controllerUuids.async, "Tastenkanal", (bytes) => this.#onAsync(bytes));
  }

  /**
   * Greets the controller and waits for its answer. Some answer unencrypted, others only after a key exchange; the same
   * one may change between the two.
   */
  async greet(): Promise<void> {
    await this.#write("RideOn", rideOnHello);
    if (await this.#comesTrue(() => this.#gotPlain, plainAnswerMs)) {
      logDevice("info", this.#owner.source, "Klartext-Modus");
      return;
    }
    logDevice("info", this.#owner.source, "keine Klartext-Antwort, versuche verschlüsselte Verbindung");
    this.#keys = await createLocalKeys();
    await this.#write("RideOn+Schlüssel", Uint8Array.of(...rideOnKeyPrefix, ...this.#keys.publicKey));
    // A slow controller may meanwhile have answered the first greeting, unencrypted.
    if (!(await this.#comesTrue(() => this.#session !== undefined, keyAnswerMs)) && !this.#gotPlain) {
      throw new Error("Controller antwortet nicht. Controller einschalten (Taste drücken, LED blinkt).");
    }
  }

  async send(label: string, message: Bytes): Promise<void> {
    await this.#write(label, this.#session ? await this.#session.encrypt(message) : message);
  }

  /** Ends all waiting for an answer. The caller has to close the link first. */
  close(): void {
    this.#onNews.emit();
  }

  async #write(label: string, bytes: Bytes): Promise<void> {
    logDeviceBytes("out", this.#owner.source, label, bytes);
    await this.#link.writeWithoutResponse(this.#service, controllerUuids.syncRx, label, bytes);
  }

  /** Decryption takes its time: without a queue a release could overtake its press. */
  #subscribe(characteristic: string, label: string, handle: (bytes: Bytes) => Promise<void>): Promise<void> {
    return this.#link.subscribe(this.#service, characteristic, label, (bytes) => {
      void this.#incoming.run(async () => {
        if (this.#link.isOpen) await handle(bytes);
      });
    });
  }

  async #onAnswer(bytes: Bytes): Promise<void> {
    const { source } = this.#owner;
    logDeviceBytes("in", source, "SyncTx", bytes);
    const keys = this.#keys;
    const keyAt = rideOnKeyPrefix.length;
    if (!keys || bytes.length < keyAt + keys.publicKey.length || !rideOnHello.every((byte, i) => bytes[i] === byte))
      return;
    this.#keys = undefined;
    try {
      this.#session = await ControllerSession.create(keys, bytes.slice(keyAt, keyAt + keys.publicKey.length));
      this.#onNews.emit();
    } catch (error) {
      logDevice("error", source, `Schlüsseltausch: ${errorText(error)}`);
    }
  }

  async #onAsync(bytes: Bytes): Promise<void> {
    const plain = this.#session ? await this.#decrypt(this.#session, bytes) : this.#knownPlain(bytes);
    // A press that was still being decrypted when the link went would never be released.
    if (!plain || !this.#link.isOpen) return;
    let message: ControllerMessage;
    try {
      message = decodeControllerMessage(plain, this.#owner.advert.side);
    } catch {
      return;
    }
    if (message.kind !== "idle") logDeviceBytes("in", this.#owner.source, "Async", plain);
    this.#onMessage(message);
  }

  async #decrypt(session: ControllerSession, packet: Bytes): Promise<Bytes | undefined> {
    try {
      return await session.decrypt(packet);
    } catch (error) {
      logDeviceBytes("in", this.#owner.source, `Async (nicht lesbar: ${errorText(error)})`, packet);
      return undefined;
    }
  }

  #knownPlain(bytes: Bytes): Bytes | undefined {
    if (!knownMessageIds.has(bytes[0] ?? -1)) {
      logDeviceBytes("in", this.#owner.source, "Async (unbekannt)", bytes);
      return undefined;
    }
    this.#gotPlain = true;
    this.#onNews.emit();
    return bytes;
  }

  /** Waits until `isTrue` holds. Returns whether it did in time, and throws when the link ends first. */
  async #comesTrue(isTrue: () => boolean, withinMs: number): Promise<boolean> {
    const waiting = new Disposer();
    await new Promise<void>((resolve) => {
      const look = () => {
        if (isTrue() || !this.#link.isOpen) resolve();
      };
      waiting.defer(afterListening(withinMs, resolve));
      waiting.defer(this.#onNews.on(look));
      look();
    });
    waiting.dispose();
    this.#link.check();
    return isTrue();
  }
}

function controllerService(services: ReadonlyMap<string, readonly string[]>): string {
  const { service, rideService, async } = controllerUuids;
  if (services.get(rideService)?.includes(async)) return rideService;
  if (services.has(service)) return service;
  throw new Error("Controller-Dienst nicht gefunden. Controller kurz aus- und einschalten.");
}

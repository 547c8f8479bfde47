import type { CDPSession, Frame } from "playwright";

export interface SimulatedCharacteristic {
  props: { read?: boolean; write?: boolean; writeWithoutResponse?: boolean; notify?: boolean; indicate?: boolean };
  /** What a read gives. */
  value?: number[];
  /** First byte written → the notification that answers it. */
  answers?: Record<number, number[]>;
}

export interface SimulatedDevice {
  /** In capitals, as Chromium reports it back. */
  address: string;
  name: string;
  /** Service UUID → characteristic UUID → characteristic. */
  services: Record<string, Record<string, SimulatedCharacteristic>>;
}

/** What a device does when the page connects. */
export type Mood = "connects" | "refuses" | "hangs";

export interface Write {
  address: string;
  characteristic: string;
  bytes: number[];
  withResponse: boolean;
}

interface Peer extends SimulatedDevice {
  mood: Mood;
  hasServices: boolean;
  /** The page waits for the answer to a connect. */
  isAsked: boolean;
}

interface Known {
  address: string;
  service: string;
  characteristic: string;
  spec: SimulatedCharacteristic;
  notification?: number[];
}

interface Operation {
  characteristicId: string;
  type: "read" | "write" | "subscribe-to-notifications" | "unsubscribe-from-notifications";
  data?: string;
  writeType?: string;
}

const configurationDescriptor = "00002902-0000-1000-8000-00805f9b34fb";
const connectionFailed = 0x3e;

/** The simulated devices. Chromium's own emulation carries them, so everything between page and air is real. */
export class SimulatedRadio {
  readonly writes: Write[] = [];
  readonly #browser: CDPSession;
  readonly #page: () => Promise<Frame>;
  readonly #peers = new Map<string, Peer>();
  /** Characteristics by the emulation's own id, which changes when the services are added again. */
  readonly #known = new Map<string, Known>();
  #lastNotification: Promise<void> = Promise.resolve();
  #lastAnswer: Promise<void> = Promise.resolve();

  /** `browser` is a session with the browser itself: the emulation answers on no other. */
  constructor(browser: CDPSession, page: () => Promise<Frame>) {
    this.#browser = browser;
    this.#page = page;
  }

  async start(): Promise<void> {
    // What fails in here was asked by a page that is already gone.
    this.#browser.on("BluetoothEmulation.gattOperationReceived", ({ address, type }) => {
      const answered =
        type === "connection" ? this.#answerConnect(this.#peer(address)) : this.#answerOperation(address, type, 0);
      answered.catch(() => {});
    });
    this.#browser.on("BluetoothEmulation.characteristicOperationReceived", (operation) => {
      const known = this.#known.get(operation.characteristicId);
      if (known) this.#lastAnswer = this.#answerCharacteristic(known, operation).catch(() => {});
    });
    await this.#browser.send("BluetoothEmulation.enable", { state: "powered-on", leSupported: true });
  }

  async add(device: SimulatedDevice): Promise<void> {
    const { address, name } = device;
    const knownServiceUuids = Object.keys(device.services);
    const peer: Peer = { ...device, mood: "connects", hasServices: false, isAsked: false };
    this.#peers.set(address, peer);
    await this.#browser.send("BluetoothEmulation.simulatePreconnectedPeripheral", {
      address,
      name,
      knownServiceUuids,
      manufacturerData: [],
    });
    await this.#addServices(peer);
  }

  /**
   * Resolves when the page has got the answer to its last order. Until then, its radio is busy and refuses the next
   * one.
   */
  answered(): Promise<void> {
    return this.#lastAnswer;
  }

  /** A connect that hangs is answered as soon as the mood allows it. */
  async setMood(address: string, mood: Mood): Promise<void> {
    const peer = this.#peer(address);
    peer.mood = mood;
    if (peer.isAsked) await this.#answerConnect(peer);
  }

  notify(address: string, characteristic: string, bytes: number[]): Promise<void> {
    const known = [...this.#known.values()].find(
      (one) => one.address === address && one.characteristic === characteristic,
    );
    if (!known) throw new Error(`No simulated device ${address} with the characteristic ${characteristic}`);
    // The emulation can't notify, but a read raises the same event on the same object. Of two reads at once both get
    // the first value.
    const notified = this.#lastNotification.then(async () => {
      known.notification = bytes;
      const place = { address, service: known.service, characteristic };
      const frame = await this.#page();
      await frame
        .evaluate((read) => blePage!.read(read), place)
        .finally(() => {
          known.notification = undefined;
        });
    });
    this.#lastNotification = notified.catch(() => {});
    return notified;
  }

  async drop(address: string): Promise<void> {
    const peer = this.#peer(address);
    if (peer.isAsked) await this.#answerOperation(address, "connection", connectionFailed);
    peer.isAsked = false;
    peer.hasServices = false;
    await this.#whilePaused(address, () =>
      this.#browser.send("BluetoothEmulation.simulateGATTDisconnection", { address }),
    );
  }

  async stop(): Promise<void> {
    for (const address of this.#peers.keys()) await this.setMood(address, "refuses");
    await this.#whilePaused(undefined, async (frame) => {
      await frame.evaluate(() => globalThis.blePage?.disconnect());
      await this.#browser.send("BluetoothEmulation.disable");
    });
  }

  /**
   * Changes devices while no operation is open: one that goes away during an operation would leave the page without
   * Bluetooth for good.
   */
  async #whilePaused(address: string | undefined, change: (frame: Frame) => Promise<unknown>): Promise<void> {
    const frame = await this.#page();
    await frame.evaluate((device) => globalThis.blePage?.pause(device), address);
    try {
      await change(frame);
    } finally {
      await frame.evaluate(() => globalThis.blePage?.resume());
    }
  }

  #peer(address: string): Peer {
    const peer = this.#peers.get(address);
    if (!peer) throw new Error(`No simulated device ${address}`);
    return peer;
  }

  async #answerConnect(peer: Peer): Promise<void> {
    peer.isAsked = peer.mood === "hangs";
    if (peer.isAsked) return;
    // The emulation forgets the services of a device whose link was lost.
    if (!peer.hasServices) await this.#addServices(peer);
    await this.#answerOperation(peer.address, "connection", peer.mood === "refuses" ? connectionFailed : 0);
  }

  async #answerOperation(address: string, type: "connection" | "discovery", code: number): Promise<void> {
    await this.#browser.send("BluetoothEmulation.simulateGATTOperationResponse", { address, type, code });
  }

  async #addServices(peer: Peer): Promise<void> {
    const { address, services } = peer;
    peer.hasServices = true;
    for (const [id, known] of this.#known) if (known.address === address) this.#known.delete(id);
    for (const [service, characteristics] of Object.entries(services)) {
      const { serviceId } = await this.#browser.send("BluetoothEmulation.addService", {
        address,
        serviceUuid: service,
      });
      for (const [characteristic, spec] of Object.entries(characteristics)) {
        // The page can only subscribe where this descriptor is, and our notifications are reads.
        const notifies = spec.props.notify || spec.props.indicate;
        const properties = notifies ? { ...spec.props, read: true } : spec.props;
        const added = { serviceId, characteristicUuid: characteristic, properties };
        const { characteristicId } = await this.#browser.send("BluetoothEmulation.addCharacteristic", added);
        if (notifies)
          await this.#browser.send("BluetoothEmulation.addDescriptor", {
            characteristicId,
            descriptorUuid: configurationDescriptor,
          });
        this.#known.set(characteristicId, { address, service, characteristic, spec });
      }
    }
  }

  async #answerCharacteristic(
    known: Known,
    { characteristicId, type, data = "", writeType }: Operation,
  ): Promise<void> {
    const { address, characteristic, spec } = known;
    const written = type === "write" ? [...Buffer.from(data, "base64")] : undefined;
    if (written)
      this.writes.push({
        address,
        characteristic,
        bytes: written,
        withResponse: writeType !== "write-without-response",
      });
    const read =
      type === "read" ? { data: Buffer.from(known.notification ?? spec.value ?? []).toString("base64") } : {};
    await this.#browser.send("BluetoothEmulation.simulateCharacteristicOperationResponse", {
      characteristicId,
      type,
      code: 0,
      ...read,
    });
    const answer = written && spec.answers?.[written[0] ?? -1];
    if (answer) await this.notify(address, characteristic, answer);
  }
}

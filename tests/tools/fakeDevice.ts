import type { SimulatedCharacteristic, SimulatedDevice } from "./bleRadio";

export type FakeNotification = (value: DataView) => void;

export interface FakeLink {
  isBusy: boolean;
  subscribed: Set<string>;
  onLost: (() => void)[];
}

const connectMs = 50;

/** A Bluetooth device in Node. Its moods may change at any time. */
export class FakeDevice {
  readonly id: string;
  readonly name: string;
  readonly services: SimulatedDevice["services"];
  /** `drops`: agrees, and loses the link a moment later. */
  mood: "connects" | "refuses" | "hangs" | "drops" = "connects";
  /** How long each operation on it takes. */
  operationMs = 5;
  /** Operations on it never end. */
  isDeaf = false;
  /** Its first subscription goes on after a reconnect, beside the new one. */
  keepsSubscriptions = false;
  /** Sends each value inside a larger piece of memory. */
  sendsViews = false;
  link: FakeLink | undefined;
  onLoss: () => void = () => {};
  /** When the program tried to connect. */
  readonly attempts: number[] = [];
  readonly writes: number[][] = [];
  readonly #listeners = new Map<string, FakeNotification[]>();

  constructor({ address, name, services }: SimulatedDevice) {
    this.id = address;
    this.name = name;
    this.services = services;
  }

  async connect(timeoutMs: number): Promise<string> {
    this.attempts.push(Date.now());
    if (this.link) return "connected";
    await new Promise((resolve) => {
      setTimeout(resolve, this.mood === "hangs" ? timeoutMs : connectMs);
    });
    if (this.mood === "hangs") return "Connection timeout";
    if (this.mood === "refuses") return "Connection refused";
    this.link = { isBusy: false, subscribed: new Set(), onLost: [] };
    if (this.mood === "drops") setTimeout(() => this.drop(), connectMs);
    return "connected";
  }

  /** Ends the link, whoever wants it. */
  drop(): void {
    const link = this.link;
    if (!link) return;
    this.link = undefined;
    for (const lose of link.onLost) lose();
    this.onLoss();
  }

  characteristic(service: string, characteristic: string): SimulatedCharacteristic {
    const found = this.services[service]?.[characteristic];
    if (!found) throw new Error("Characteristic not found.");
    return found;
  }

  subscribe(link: FakeLink, characteristic: string, listener: FakeNotification): void {
    link.subscribed.add(characteristic);
    const older = this.keepsSubscriptions ? (this.#listeners.get(characteristic) ?? []) : [];
    this.#listeners.set(characteristic, [...older, listener]);
  }

  take(characteristic: string, bytes: number[]): void {
    this.writes.push(bytes);
    const answer = this.answer(characteristic, bytes);
    if (answer) setTimeout(() => this.notify(characteristic, answer), connectMs);
  }

  /** What it says to written bytes, if anything. */
  answer(characteristic: string, bytes: number[]): number[] | undefined {
    const spec = Object.values(this.services).find((one) => characteristic in one)?.[characteristic];
    return spec?.answers?.[bytes[0] ?? -1];
  }

  notify(characteristic: string, bytes: readonly number[]): void {
    if (!this.link?.subscribed.has(characteristic)) return;
    const larger = this.sendsViews ? [0xff, 0xff, ...bytes, 0xff] : bytes;
    const value = new DataView(Uint8Array.from(larger).buffer, this.sendsViews ? 2 : 0, bytes.length);
    for (const listener of this.#listeners.get(characteristic) ?? []) listener(value);
  }
}

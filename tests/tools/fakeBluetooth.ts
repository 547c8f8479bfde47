import type { BleDevice, BleService, RequestBleDeviceOptions, ScanResult } from "@capacitor-community/bluetooth-le";
import type { Central, LastWrite } from "../../src/devices/bluetooth/central";
import { FakeDevice, type FakeLink, type FakeNotification } from "./fakeDevice";

type Options = { timeout?: number } | undefined;

/**
 * Replaces the Bluetooth wrapper by devices in Node. Made for a faked clock. `bleContract.ts` holds it to what the real
 * one does.
 */
export class FakeBluetooth implements Central {
  /** The device that the rider picks in every chooser; null closes them. */
  picked: FakeDevice | null = null;
  /** Operations refused because another one ran on the same device. */
  overlaps = 0;
  initialize: () => Promise<void> = async () => {};
  readonly #devices = new Map<string, FakeDevice>();
  readonly #isAndroid: boolean;
  #onResult: ((result: ScanResult) => void) | undefined;
  #hasQueue = true;
  #last: Promise<unknown> = Promise.resolve();

  constructor({ isAndroid = false } = {}) {
    this.#isAndroid = isAndroid;
  }

  add<T extends FakeDevice>(device: T): T {
    this.#devices.set(device.id, device);
    return device;
  }

  /** Reports a device to a running scan. */
  advertise(result: ScanResult): void {
    this.#onResult?.(result);
  }

  get isScanning(): boolean {
    return this.#onResult !== undefined;
  }

  disableQueue(): void {
    this.#hasQueue = false;
  }

  async requestDevice(_options?: RequestBleDeviceOptions): Promise<BleDevice> {
    if (!this.picked) throw new Error("User cancelled the requestDevice() chooser.");
    return { deviceId: this.picked.id, name: this.picked.name };
  }

  async requestLEScan(_options: RequestBleDeviceOptions, onResult: (result: ScanResult) => void): Promise<void> {
    this.#onResult = onResult;
  }

  async stopLEScan(): Promise<void> {
    this.#onResult = undefined;
  }

  connect(deviceId: string, onDisconnect?: (deviceId: string) => void, options?: Options): Promise<void> {
    return this.#inTurn(async () => {
      const device = this.#device(deviceId);
      if (onDisconnect) device.onLoss = () => onDisconnect(deviceId);
      const timeoutMs = options?.timeout ?? 10_000;
      const answer = await device.connect(timeoutMs);
      if (answer === "connected") return;
      if (this.#isAndroid) device.onLoss();
      throw new Error(answer);
    });
  }

  async disconnect(deviceId: string): Promise<void> {
    return this.#inTurn(async () => {
      this.#device(deviceId).drop();
    });
  }

  getServices(deviceId: string): Promise<BleService[]> {
    // The wrapper has no time-out of its own here; only the radio has.
    return this.#operate(deviceId, { timeout: 30_000 }, (device) =>
      Object.entries(device.services).map(([uuid, characteristics]) => ({
        uuid,
        // The properties are the platform's business: nobody here reads them.
        characteristics: Object.keys(characteristics).map((one) => ({
          uuid: one,
          properties: {} as never,
          descriptors: [],
        })),
      })),
    );
  }

  read(deviceId: string, service: string, characteristic: string, options?: Options): Promise<DataView> {
    return this.#operate(deviceId, options, (device) =>
      viewOf(device.characteristic(service, characteristic).value ?? []),
    );
  }

  write(deviceId: string, service: string, characteristic: string, value: DataView, options?: Options): Promise<void> {
    return this.#operate(deviceId, options, (device) => {
      device.characteristic(service, characteristic);
      device.take(characteristic, [...new Uint8Array(value.buffer, value.byteOffset, value.byteLength)]);
    });
  }

  writeWithoutResponse(
    deviceId: string,
    service: string,
    characteristic: string,
    value: DataView,
    options?: Options,
  ): Promise<void> {
    return this.write(deviceId, service, characteristic, value, options);
  }

  startNotifications(
    deviceId: string,
    service: string,
    characteristic: string,
    callback: FakeNotification,
    options?: Options,
  ): Promise<void> {
    return this.#operate(deviceId, options, (device, link) => {
      device.characteristic(service, characteristic);
      device.subscribe(link, characteristic, callback);
    });
  }

  holdLastWrite(deviceId: string, service: string, characteristic: string): Promise<LastWrite> {
    return this.#operate(deviceId, undefined, (device, held) => {
      device.characteristic(service, characteristic);
      return (value) => {
        if (device.link === held) device.take(characteristic, [...new Uint8Array(value.buffer)]);
      };
    });
  }

  #device(deviceId: string): FakeDevice {
    const device = this.#devices.get(deviceId);
    if (!device) throw new Error('Device not found. Call "requestDevice", "requestLEScan" or "getDevices" first.');
    return device;
  }

  /** The wrapper's own queue holds up all devices until it is switched off. */
  #inTurn<T>(start: () => Promise<T>): Promise<T> {
    if (!this.#hasQueue) return start();
    const result = this.#last.then(start);
    this.#last = result.catch(() => {});
    return result;
  }

  #operate<T>(deviceId: string, options: Options, act: (device: FakeDevice, link: FakeLink) => T): Promise<T> {
    return this.#inTurn(
      () =>
        new Promise<T>((resolve, reject) => {
          const device = this.#device(deviceId);
          const link = device.link;
          if (!link) throw new Error("GATT Server is disconnected. (Re)connect first.");
          if (link.isBusy) {
            this.overlaps++;
            throw new Error("GATT operation already in progress.");
          }
          link.isBusy = true;
          const end = (settle: () => void) => {
            clearTimeout(working);
            clearTimeout(timeout);
            link.isBusy = false;
            settle();
          };
          const timeout = setTimeout(
            () => end(() => reject(new Error("Operation timeout."))),
            options?.timeout ?? 5000,
          );
          const working = device.isDeaf
            ? undefined
            : setTimeout(
                () =>
                  end(() => {
                    try {
                      resolve(act(device, link));
                    } catch (error) {
                      reject(error);
                    }
                  }),
                device.operationMs,
              );
          link.onLost.push(() => {
            clearTimeout(working);
            if (!this.#isAndroid) end(() => reject(new Error("GATT Server is disconnected.")));
          });
        }),
    );
  }
}

const viewOf = (bytes: readonly number[]) => new DataView(Uint8Array.from(bytes).buffer);

import type { BleDevice, RequestBleDeviceOptions, ScanResult } from "@capacitor-community/bluetooth-le";
import { isNative } from "../../core/platform";
import type { Central } from "./central";
import { DeviceLink } from "./deviceLink";
import { OperationQueue } from "./operationQueue";
import { platformCentral } from "./platformCentral";
import { SharedLink } from "./sharedLink";

/** The program's way to the platform's Bluetooth: finds devices and links to them. */
export class Bluetooth {
  readonly #central: Central;
  readonly #isNative: boolean;
  readonly #links = new Map<string, SharedLink>();
  readonly #farewells = new Map<string, Promise<void>>();
  readonly #connects = new OperationQueue();
  readonly #scans = new OperationQueue();
  #scan = 0;
  #ready: Promise<Central> | undefined;

  constructor(central: Central, isInApp: boolean) {
    this.#central = central;
    this.#isNative = isInApp;
  }

  /** Starts the platform's Bluetooth with the first call. After a failure the next call tries again. */
  bleReady(): Promise<Central> {
    return (this.#ready ??= this.#start().catch((error: unknown) => {
      this.#ready = undefined;
      throw error;
    }));
  }

  /** Opens the platform's chooser and returns the device that the rider picks. Rejects when they close it. */
  async chooseDevice(options: RequestBleDeviceOptions): Promise<BleDevice> {
    const central = await this.bleReady();
    return central.requestDevice(options);
  }

  /** Starts a scan and returns the function that ends it. A newer scan replaces the one before. */
  async startScan(
    options: RequestBleDeviceOptions,
    onResult: (result: ScanResult) => void,
  ): Promise<() => Promise<void>> {
    const central = await this.bleReady();
    const scan = ++this.#scan;
    await this.#scans.run(() => central.requestLEScan(options, onResult));
    return () =>
      this.#scans.run(async () => {
        if (scan === this.#scan) await central.stopLEScan();
      });
  }

  /** Returns a link to the device, which connects only when it is opened. */
  link(deviceId: string): DeviceLink {
    return new DeviceLink(
      (user) => {
        const link = this.#linkTo(deviceId);
        link.join(user);
        return link;
      },
      () => this.#farewells.get(deviceId),
    );
  }

  /**
   * Keeps new links to a device waiting while it gets its last command, the farewell. They then open a new connection:
   * on the old one, the device may no longer respond.
   */
  letGo(deviceId: string, farewell: Promise<void>): void {
    this.#farewells.set(
      deviceId,
      farewell.finally(() => this.#farewells.delete(deviceId)),
    );
  }

  async #start(): Promise<Central> {
    await this.#central.initialize({ androidNeverForLocation: true });
    // The package's own queue is one for all devices: with it, a strap out of range would hold up the trainer's
    // commands.
    this.#central.disableQueue();
    return this.#central;
  }

  #linkTo(deviceId: string): SharedLink {
    const before = this.#links.get(deviceId);
    if (before && !before.isOver) return before;
    // Android mixes up connects that run side by side.
    const connects = this.#isNative ? this.#connects : new OperationQueue();
    const link = new SharedLink({
      deviceId,
      ready: () => this.bleReady(),
      previous: before?.gone ?? Promise.resolve(),
      connects,
    });
    this.#links.set(deviceId, link);
    return link;
  }
}

/** Whether real devices can be connected at all. */
export function bluetoothSupported(): boolean {
  return isNative() || Boolean(globalThis.navigator?.bluetooth);
}

export const bluetooth = new Bluetooth(platformCentral, isNative());

import { OpenOperations } from "./bleOperations";

/** The page's side of the simulated devices. `bleRadio.ts` calls it from outside. */
class BlePage {
  /** Address of the device that the next chooser gives. */
  picked = "";
  readonly #devices = new Map<string, BluetoothDevice>();
  readonly #operations = new OpenOperations();

  constructor() {
    const { bluetooth } = navigator;
    const requestDevice = bluetooth.requestDevice.bind(bluetooth);
    bluetooth.requestDevice = async (options) => {
      const device = await this.#operations.watch(requestDevice(options));
      this.#devices.set(this.picked, device);
      return device;
    };
  }

  async read({
    address,
    service,
    characteristic,
  }: {
    address: string;
    service: string;
    characteristic: string;
  }): Promise<void> {
    const services = await this.#devices.get(address)?.gatt?.getPrimaryService(service);
    const found = await services?.getCharacteristic(characteristic);
    await found?.readValue();
  }

  /**
   * Resolves when the device, or every device, has answered the page. What the page asks from now on waits for
   * `resume`.
   */
  async pause(address?: string): Promise<void> {
    const device = this.#devices.get(address ?? "");
    if (device || !address) await this.#operations.pause(device);
  }

  resume(): void {
    this.#operations.resume();
  }

  disconnect(): void {
    for (const device of this.#devices.values()) device.gatt?.disconnect();
    this.#devices.clear();
  }
}

declare global {
  var blePage: BlePage | undefined;
}

globalThis.blePage ??= new BlePage();

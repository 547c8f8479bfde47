declare global {
  var BluetoothRemoteGATTServer: { prototype: BluetoothRemoteGATTServer };
  var BluetoothRemoteGATTCharacteristic: { prototype: BluetoothRemoteGATTCharacteristic };
}

/** What the page has asked its Bluetooth devices and still waits for. */
export class OpenOperations {
  readonly #open = new Map<Promise<unknown>, BluetoothDevice | undefined>();
  #paused: Promise<void> | undefined;
  #resume = () => {};

  constructor() {
    this.#watchAll(
      BluetoothRemoteGATTServer.prototype,
      ["connect", "getPrimaryService", "getPrimaryServices"],
      (server) => server.device,
    );
    this.#watchAll(
      BluetoothRemoteGATTCharacteristic.prototype,
      ["readValue", "writeValueWithResponse", "writeValueWithoutResponse", "startNotifications", "stopNotifications"],
      (characteristic) => characteristic.service.device,
    );
  }

  watch<T>(answer: Promise<T>, device?: BluetoothDevice): Promise<T> {
    const forget = () => {
      this.#open.delete(answer);
    };
    this.#open.set(answer, device);
    answer.then(forget, forget);
    return answer;
  }

  /** Waits until one device, or all, have answered what is open. What the page asks from now on waits for `resume`. */
  async pause(device?: BluetoothDevice): Promise<void> {
    this.#paused = new Promise((resolve) => {
      this.#resume = resolve;
    });
    const answers = [...this.#open].filter(([, asked]) => !device || asked === device).map(([answer]) => answer);
    await Promise.allSettled(answers);
  }

  resume(): void {
    this.#paused = undefined;
    this.#resume();
  }

  #watchAll<T extends object>(owner: T, names: (keyof T)[], deviceOf: (asked: T) => BluetoothDevice): void {
    for (const name of names) {
      const ask = owner[name] as (...args: unknown[]) => Promise<unknown>;
      const askLater = async (asked: T, args: unknown[]) => {
        await this.#paused;
        return this.watch(ask.apply(asked, args), deviceOf(asked));
      };
      Object.assign(owner, {
        [name](this: T, ...args: unknown[]) {
          return askLater(this, args);
        },
      });
    }
  }
}

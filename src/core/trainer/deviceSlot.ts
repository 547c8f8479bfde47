import { Disposer } from "../disposer";
import type { DeviceDriver } from "../records";

/**
 * Holds the current device of one kind. A replaced device is heard until it has disconnected, but its values no longer
 * count.
 */
export class DeviceSlot<D extends DeviceDriver> {
  #device: D | null = null;
  #subscriptions = new Disposer();

  get device(): D | null {
    return this.#device;
  }

  /** `isAttached` turns false for good when the device is replaced. */
  replace(next: D | null, subscribe: (device: D, subscriptions: Disposer, isAttached: () => boolean) => void): void {
    if (next === this.#device) return;
    const leaving = this.#device;
    const old = this.#subscriptions;
    const subscriptions = (this.#subscriptions = new Disposer());
    this.#device = next;
    void leaving
      ?.disconnect()
      .catch(() => undefined)
      .finally(() => old.dispose());
    if (next) subscribe(next, subscriptions, () => this.#subscriptions === subscriptions);
  }
}

import { Disposer } from "../disposer";
import { Emitter } from "../emitter";
import type { ButtonEvent, ControllerDriver, ControllerSnapshot } from "../records";

/** The handlebar controllers, in the order in which they came. */
export class ControllerRack {
  readonly onButton = new Emitter<ButtonEvent>();
  /** The connection or the side of a controller has changed. */
  readonly onState = new Emitter();
  /** The held buttons or the battery level of a controller have changed. */
  readonly onNews = new Emitter();
  readonly snapshots = new Map<ControllerDriver, ControllerSnapshot>();
  readonly #subscriptions = new Map<ControllerDriver, Disposer>();

  get list(): ControllerDriver[] {
    return [...this.#subscriptions.keys()];
  }
  get isReconnecting(): boolean {
    return this.list.some(({ state }) => state === "reconnecting");
  }

  /** A controller that is added again moves to the end. */
  add(controller: ControllerDriver): void {
    const subscriptions = this.#subscriptions.get(controller) ?? this.#subscribe(controller);
    this.#subscriptions.delete(controller);
    this.#subscriptions.set(controller, subscriptions);
  }

  /** Disconnects the controller first, so that the buttons it releases on the way out are still reported. */
  async remove(controller: ControllerDriver): Promise<void> {
    await controller.disconnect().catch(() => undefined);
    this.#subscriptions.get(controller)?.dispose();
    this.#subscriptions.delete(controller);
    this.snapshots.delete(controller);
  }

  #subscribe(controller: ControllerDriver): Disposer {
    const subscriptions = new Disposer();
    subscriptions.defer(
      controller.onButton.on((event) => {
        this.onButton.emit(event);
      }),
    );
    subscriptions.defer(
      controller.onBattery.on(() => {
        this.onNews.emit();
      }),
    );
    subscriptions.defer(
      controller.onSnapshot.on((snapshot) => {
        this.snapshots.set(controller, snapshot);
        this.onNews.emit();
      }),
    );
    subscriptions.defer(
      controller.onState.on((state) => {
        // Held buttons are forgotten: a paddle pulled while the connection broke would otherwise go on steering.
        if (state !== "connected") this.snapshots.delete(controller);
        this.onState.emit();
      }),
    );
    return subscriptions;
  }
}

import { Disposer } from "../disposer";
import { Emitter } from "../emitter";
import type { ButtonEvent, ControllerDriver, ControllerSnapshot } from "../records";

/** The handlebar controllers, in the order in which they came. */
export class ControllerRack {
  readonly onButton = new Emitter<ButtonEvent>();
  /** One was added, lost, found or removed. */
  readonly onState = new Emitter();
  /** Any other news: keys held, battery. */
  readonly onNews = new Emitter();
  readonly snapshots = new Map<ControllerDriver, ControllerSnapshot>();
  readonly #subscriptions = new Map<ControllerDriver, Disposer>();

  get list(): ControllerDriver[] {
    return [...this.#subscriptions.keys()];
  }
  get isReconnecting(): boolean {
    return this.list.some(({ state }) => state === "reconnecting");
  }

  /** One added again moves to the end. */
  add(controller: ControllerDriver): void {
    const subscriptions = this.#subscriptions.get(controller) ?? this.#subscribe(controller);
    this.#subscriptions.delete(controller);
    this.#subscriptions.set(controller, subscriptions);
  }

  /** Its last button releases still pass. */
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
        // Or a paddle pulled when the link went would steer on after the reconnect.
        if (state !== "connected") this.snapshots.delete(controller);
        this.onState.emit();
      }),
    );
    return subscriptions;
  }
}

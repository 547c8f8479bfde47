import { Disposer } from "../../core/disposer";
import { Emitter } from "../../core/emitter";
import {
  leftButtons,
  simKeyMap,
  type ButtonEvent,
  type ControllerButton,
  type ControllerDriver,
  type ControllerSnapshot,
  type DeviceState,
} from "../../core/records";
import { isTextEntry } from "../../core/textEntry";

const arrows: Readonly<Partial<Record<string, string>>> = {
  ArrowUp: "↑",
  ArrowDown: "↓",
  ArrowLeft: "←",
  ArrowRight: "→",
};

/** Label of the key that plays each button. */
export const simKeyLabels = Object.fromEntries(
  Object.entries(simKeyMap).map(([code, button]) => [button, arrows[code] ?? code.replace(/^Key/, "")]),
) as Readonly<Record<ControllerButton, string>>;

/** A simulated controller for one hand, played on the keyboard or with the pointer. */
export class KeyboardController implements ControllerDriver {
  readonly kind = "sim";
  readonly side: "left" | "right";
  readonly name: string;
  readonly battery = 87;
  readonly pressed = new Set<ControllerButton>();
  readonly onButton = new Emitter<ButtonEvent>();
  readonly onSnapshot = new Emitter<ControllerSnapshot>();
  readonly onState = new Emitter<DeviceState>();
  readonly onBattery = new Emitter<number>();
  readonly #page: EventTarget;
  #state: "idle" | "connected" = "idle";
  #listening = new Disposer();

  /** `page` is where keys are heard, the whole window unless a test says otherwise. */
  constructor(side: "left" | "right", page: EventTarget = globalThis as unknown as EventTarget) {
    this.side = side;
    this.name = side === "left" ? "Simulator links" : "Simulator rechts";
    this.#page = page;
  }

  get state(): "idle" | "connected" {
    return this.#state;
  }

  owns(button: ControllerButton): boolean {
    return leftButtons.includes(button) === (this.side === "left");
  }

  async connect(): Promise<void> {
    this.#listening.dispose();
    this.#listening = new Disposer();
    this.#listen("keydown", (event) => this.#onKeyDown(event as KeyboardEvent));
    this.#listen("keyup", (event) => this.#onKeyUp(event as KeyboardEvent));
    // Another window gets the key-ups from now on.
    this.#listen("blur", () => this.#releaseAll());
    this.#setState("connected");
    this.onBattery.emit(this.battery);
  }

  async disconnect(): Promise<void> {
    this.#listening.dispose();
    this.#releaseAll();
    this.#setState("idle");
  }

  /** Does nothing: a keyboard can't vibrate. */
  async vibrate(): Promise<void> {}

  /** Presses or releases a button, for keys and pointers alike. If both hold it, the first to let go releases it. */
  press(button: ControllerButton, down: boolean): void {
    const { pressed, side } = this;
    if (this.#state !== "connected" || pressed.has(button) === down) return;
    if (down) pressed.add(button);
    else pressed.delete(button);
    this.onButton.emit({ button, down, side });
    const analogLR = pressed.has("paddleL") ? -1 : pressed.has("paddleR") ? 1 : 0;
    this.onSnapshot.emit({ side, pressed: new Set(pressed), analogLR, analogUD: 0 });
  }

  #onKeyDown(event: KeyboardEvent): void {
    const button = this.#buttonOf(event);
    // Browser shortcuts keep working. They may also swallow the key-up, and the button would stay pressed.
    if (!button || isTextEntry(event.target) || event.ctrlKey || event.altKey || event.metaKey) return;
    // Repeats too, or a held arrow key would still scroll the page.
    event.preventDefault();
    if (!event.repeat) this.press(button, true);
  }

  /** Releases the button even if a text field has the focus by now: the press may have moved it there. */
  #onKeyUp(event: KeyboardEvent): void {
    const button = this.#buttonOf(event);
    if (button) this.press(button, false);
  }

  #buttonOf({ code }: KeyboardEvent): ControllerButton | undefined {
    const button = simKeyMap[code];
    return button && this.owns(button) ? button : undefined;
  }

  #releaseAll(): void {
    for (const button of this.pressed) this.press(button, false);
  }

  #setState(state: "idle" | "connected"): void {
    this.#state = state;
    this.onState.emit(state);
  }

  #listen(type: string, listener: (event: Event) => void): void {
    this.#page.addEventListener(type, listener);
    this.#listening.defer(() => this.#page.removeEventListener(type, listener));
  }
}

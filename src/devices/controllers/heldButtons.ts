import type { ControllerButton } from "../../core/records";

/** Tells each press and each release once, from messages that only say what is pressed now. */
export class HeldButtons {
  readonly #tell: (button: ControllerButton, down: boolean) => void;
  #held = new Set<ControllerButton>();

  constructor(tell: (button: ControllerButton, down: boolean) => void) {
    this.#tell = tell;
  }

  update(pressed: ReadonlySet<ControllerButton>): void {
    const held = this.#held;
    for (const button of new Set([...pressed, ...held])) {
      const down = pressed.has(button);
      if (down === held.has(button)) continue;
      if (down) held.add(button);
      else held.delete(button);
      this.#tell(button, down);
      // The press may have clicked "Trennen" (disconnect), which has released everything.
      if (held !== this.#held) return;
    }
  }

  releaseAll(): void {
    const held = this.#held;
    this.#held = new Set();
    for (const button of held) this.#tell(button, false);
  }
}

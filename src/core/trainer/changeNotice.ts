import { Emitter } from "../emitter";

/** Reports any number of changes within one frame by a single event. */
export class ChangeNotice {
  readonly onChange = new Emitter();
  readonly #onNextFrame: (run: () => void) => void;
  #version = 0;
  #isPending = false;

  constructor(onNextFrame: (run: () => void) => void) {
    this.#onNextFrame = onNextFrame;
  }

  /** Grows with every change, even before `onChange` reports it. */
  get version(): number {
    return this.#version;
  }

  changed(): void {
    this.#version++;
    if (this.#isPending) return;
    this.#isPending = true;
    this.#onNextFrame(() => {
      this.#isPending = false;
      this.onChange.emit();
    });
  }
}

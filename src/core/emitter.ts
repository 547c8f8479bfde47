export type Unsubscribe = () => void;

/** An event that anybody may listen to. Its field is named after what happened: `onChange`, `onSample`. */
export class Emitter<T = void> {
  readonly #handlers = new Set<(value: T) => void>();

  /** A handler added twice is called once. */
  on(handler: (value: T) => void): Unsubscribe {
    this.#handlers.add(handler);
    return () => {
      this.#handlers.delete(handler);
    };
  }

  /**
   * Calls those who listened when the round began, oldest first. A handler's exception ends the round and reaches the
   * caller.
   */
  emit(value: T): void {
    const round = [...this.#handlers];
    for (const handler of round) handler(value);
  }

  clear(): void {
    this.#handlers.clear();
  }
}

/** Frees what it was given, newest first. What is added after `dispose` is freed at once. */
export class Disposer {
  #pending: (() => void)[] | undefined = [];

  own<T extends { dispose(): void }>(thing: T): T {
    this.defer(() => thing.dispose());
    return thing;
  }

  defer(free: () => void): void {
    if (this.#pending) this.#pending.push(free);
    else free();
  }

  dispose(): void {
    const pending = this.#pending?.reverse() ?? [];
    this.#pending = undefined;
    const errors: unknown[] = [];
    for (const free of pending) {
      try {
        free();
      } catch (error) {
        errors.push(error);
      }
    }
    if (errors.length > 0) throw new AggregateError(errors, "dispose failed");
  }
}

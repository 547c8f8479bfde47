/** Fails what waits for something as soon as that something has ended. */
export class Lifetime {
  #end: Error | undefined;
  readonly #waiting = new Set<(end: Error) => void>();

  get isOver(): boolean {
    return this.#end !== undefined;
  }

  /** The first reason stays. */
  end(reason: Error): void {
    if (this.#end) return;
    this.#end = reason;
    for (const fail of this.#waiting) fail(reason);
    this.#waiting.clear();
  }

  check(): void {
    if (this.#end) throw this.#end;
  }

  /** The promise's own result, or the reason of an end that comes first. */
  bind<T>(promise: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      if (this.#end) reject(this.#end);
      else this.#waiting.add(reject);
      promise.then(resolve, reject).finally(() => this.#waiting.delete(reject));
    });
  }
}

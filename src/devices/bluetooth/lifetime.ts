/** The lifetime of something, such as a connection. Promises that are bound to it fail as soon as it ends. */
export class Lifetime {
  #end: Error | undefined;
  readonly #waiting = new Set<(end: Error) => void>();

  get isOver(): boolean {
    return this.#end !== undefined;
  }

  /** Ends the lifetime. Only the first reason counts. */
  end(reason: Error): void {
    if (this.#end) return;
    this.#end = reason;
    for (const fail of this.#waiting) fail(reason);
    this.#waiting.clear();
  }

  check(): void {
    if (this.#end) throw this.#end;
  }

  /** Returns the promise's own result, or fails with the reason if the lifetime ends first. */
  bind<T>(promise: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      if (this.#end) reject(this.#end);
      else this.#waiting.add(reject);
      promise.then(resolve, reject).finally(() => this.#waiting.delete(reject));
    });
  }
}

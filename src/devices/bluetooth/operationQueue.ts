/** Runs asynchronous operations one at a time, in the order in which they were asked for. */
export class OperationQueue {
  #last: Promise<unknown> = Promise.resolve();

  run<T>(start: () => Promise<T>): Promise<T> {
    const result = this.#last.then(start);
    this.#last = result.catch(() => {});
    return result;
  }
}

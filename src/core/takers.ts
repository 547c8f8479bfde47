import type { Unsubscribe } from "./emitter";

/**
 * Offers a value that only one handler may have, such as a button press. The newest handler is asked first, then the
 * older ones, until one returns true.
 */
export class Takers<T = void> {
  readonly #takers: ((value: T) => boolean)[] = [];

  add(taker: (value: T) => boolean): Unsubscribe {
    this.#takers.push(taker);
    return () => {
      const last = this.#takers.lastIndexOf(taker);
      if (last >= 0) this.#takers.splice(last, 1);
    };
  }

  /** Returns whether somebody took it. */
  offer(value: T): boolean {
    return this.#takers.toReversed().some((taker) => taker(value));
  }
}

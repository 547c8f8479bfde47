import type { Unsubscribe } from "./emitter";

/** Offers something that only one may have, such as a press, to whoever came last, then to those before until somebody takes it. */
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

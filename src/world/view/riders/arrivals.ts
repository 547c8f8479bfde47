import { type Steps, whole } from "../../../core/steps";

/**
 * Riders who join before a ride's first frame wait here: a figure takes a while to make, and all at once would stop the
 * page.
 */
export class Arrivals {
  #waiting: Map<string, () => Steps> | undefined = new Map();

  get areWaiting(): boolean {
    return this.#waiting !== undefined;
  }

  /** Lets a rider wait until `letIn`. Those who come after it are made at once. */
  add(id: string, make: () => Steps): void {
    if (this.#waiting) this.#waiting.set(id, make);
    else whole(make());
  }

  remove(id: string): void {
    this.#waiting?.delete(id);
  }

  /** Forgets all who wait, since the ride is over. */
  turnAway(): void {
    this.#waiting?.clear();
  }

  *letIn(): Steps {
    for (const waiting = this.#waiting; waiting && waiting.size > 0;) {
      const [[id, make]] = waiting;
      const isWanted = () => waiting.get(id) === make;
      const steps = make();
      while (isWanted() && !steps.next().done) yield;
      if (isWanted()) waiting.delete(id);
      // A rider who left meanwhile must not appear.
      else steps.return();
      yield;
    }
    this.#waiting = undefined;
  }
}

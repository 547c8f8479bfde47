import { type Steps, whole } from "../../../core/steps";

/** Who comes before a ride's first frame waits here: a figure takes a while, and all at once would stop the page. */
export class Arrivals {
  #waiting: Map<string, () => Steps> | undefined = new Map();

  get areWaiting(): boolean {
    return this.#waiting !== undefined;
  }

  /** Later ones are made at once. */
  add(id: string, make: () => Steps): void {
    if (this.#waiting) this.#waiting.set(id, make);
    else whole(make());
  }

  remove(id: string): void {
    this.#waiting?.delete(id);
  }

  /** Nobody comes any more. */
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
      // Who left meanwhile must not appear.
      else steps.return();
      yield;
    }
    this.#waiting = undefined;
  }
}

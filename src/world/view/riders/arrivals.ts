import type { Steps } from "../../../core/steps";

/** Who comes before a ride's first frame waits here: a figure takes a while, and all at once would stop the page. */
export class Arrivals {
  #waiting: Map<string, () => void> | undefined = new Map();

  get areWaiting(): boolean { return this.#waiting !== undefined; }

  /** Later ones are made at once. */
  add(id: string, make: () => void): void {
    if (this.#waiting) this.#waiting.set(id, make);
    else make();
  }

  remove(id: string): void {
    this.#waiting?.delete(id);
  }

  *letIn(): Steps {
    for (const [id, make] of this.#waiting ?? []) {
      this.#waiting?.delete(id);
      make();
      yield;
    }
    this.#waiting = undefined;
  }
}

interface Freeable {
  dispose(): void;
}

/**
 * What all crowds share. It stays in memory for good, but on a graphics card only as long as somebody uses it: a ride's renderer
 * would otherwise live on with it.
 */
export class SharedOnCard {
  readonly #things = new Set<Freeable>();
  #users = 0;

  keep<T extends Freeable>(thing: T): T {
    this.#things.add(thing);
    return thing;
  }

  /** Returns what ends the use. */
  use(): () => void {
    this.#users++;
    let isUsed = true;
    return () => {
      if (!isUsed) return;
      isUsed = false;
      if (--this.#users === 0) for (const thing of this.#things) thing.dispose();
    };
  }
}

export const peopleOnCard = new SharedOnCard();

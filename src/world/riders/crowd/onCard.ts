interface Freeable {
  dispose(): void;
}

/**
 * Keeps geometries, textures and materials that all crowds share. They stay in memory for good, but on a graphics card
 * only as long as somebody uses them: a ride's renderer would otherwise live on with them.
 */
export class SharedOnCard {
  readonly #things = new Set<Freeable>();
  #users = 0;

  keep<T extends Freeable>(thing: T): T {
    this.#things.add(thing);
    return thing;
  }

  /** Returns a function that ends the use. */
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

import { settled, type Steps, whole } from "../../../core/steps";

/** Another thread that can paint for the page. */
interface Painter {
  ask: (name: "paint", picture: string) => Promise<unknown>;
}

/**
 * A picture that depends on nothing but its code, and so is the same in every ride: painted once in the program's life,
 * here or by another thread.
 */
export class Painting<T extends object> {
  readonly name: string;
  readonly #paint: () => Steps<T>;
  #picture: T | undefined;
  #coming: Promise<void> | undefined;

  constructor(name: string, paint: () => Steps<T>) {
    this.name = name;
    this.#paint = paint;
  }

  /** Paints the picture with pauses. Waits for another thread only if that has begun. */
  *steps(): Steps<T> {
    if (this.#coming) yield* settled(this.#coming);
    const picture = this.#picture ?? (yield* this.#paint());
    // Somebody else may have been faster.
    return (this.#picture ??= picture);
  }

  /** The picture at once: run `steps` before, or this takes a while. */
  get picture(): T {
    return (this.#picture ??= whole(this.#paint()));
  }

  /** Lets another thread paint what nobody has painted yet. */
  async letPaint(painter: Painter): Promise<void> {
    if (this.#picture) return;
    this.#coming = painter.ask("paint", this.name).then((picture) => {
      this.#picture ??= picture as T | undefined;
    });
    await this.#coming;
    this.#coming = undefined;
  }
}

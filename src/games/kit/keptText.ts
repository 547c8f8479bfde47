/** Writes a value down only when it has changed: displays show the same ones for many frames. */
export class KeptText<V> {
  #value: V | undefined;
  #text = "";

  constructor(private readonly write: (value: V) => string) {}

  of(value: V): string {
    if (value !== this.#value) {
      this.#value = value;
      this.#text = this.write(value);
    }
    return this.#text;
  }
}

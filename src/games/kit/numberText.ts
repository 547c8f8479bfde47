/** A number whose text is only made when it changes: frames leave no garbage. */
export class NumberText {
  #value = Number.NaN;
  #text = "";

  constructor(private readonly write: (value: number) => string) {}

  of(value: number): string {
    if (value !== this.#value) {
      this.#value = value;
      this.#text = this.write(value);
    }
    return this.#text;
  }
}

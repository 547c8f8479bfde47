/** Turns values that each held for a while into one mean for every full second. */
export class SecondMeans {
  readonly values: number[] = [];
  #filledS = 0;
  #sum = 0;

  add(durS: number, value: number): void {
    for (let leftS = durS; leftS > 1e-9;) {
      const pieceS = Math.min(leftS, 1 - this.#filledS);
      this.#sum += value * pieceS;
      this.#filledS += pieceS;
      leftS -= pieceS;
      if (this.#filledS < 1 - 1e-9) return;
      this.values.push(this.#sum / this.#filledS);
      this.dropRest();
    }
  }

  /** Forgets the second that isn't full yet. */
  dropRest(): void {
    this.#filledS = 0;
    this.#sum = 0;
  }
}

const gatherS = 1.2;
/** By then the first ones are told of, even if more are being passed. */
const longestS = 4;
const pauseS = 12;
/** Whom the rider passed longer ago is out of sight and mind. */
const oldS = 5;

/** Gathers whom the rider passes, so that a whole group is told of at once. */
export class PassedRiders {
  #names: string[] = [];
  #firstS = 0;
  #lastS = 0;
  #toldS = -Infinity;

  add(name: string, timeS: number): void {
    if (timeS - this.#lastS > oldS) this.#names = [];
    if (this.#names.length === 0) this.#firstS = timeS;
    if (!this.#names.includes(name)) this.#names.push(name);
    this.#lastS = timeS;
  }

  /** Somebody is ahead again before anybody was told. */
  forget(name: string): void {
    const at = this.#names.indexOf(name);
    if (at >= 0) this.#names.splice(at, 1);
  }

  /** Whether the group is complete, and the last one was told of long enough ago. */
  isDue(timeS: number): boolean {
    const sinceLastS = timeS - this.#lastS;
    const isComplete = sinceLastS >= gatherS || timeS - this.#firstS >= longestS;
    return this.#names.length > 0 && isComplete && sinceLastS <= oldS && timeS - this.#toldS >= pauseS;
  }

  take(timeS: number): readonly string[] {
    const names = this.#names;
    this.#names = [];
    this.#toldS = timeS;
    return names;
  }
}

/** Two by name, the others by number. */
export const shortNames = (names: readonly string[]): string =>
  names.length > 2 ? `${names[0]}, ${names[1]} +${names.length - 2}` : names.join(", ");

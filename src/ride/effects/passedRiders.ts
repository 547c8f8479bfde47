const gatherS = 1.2;

/** Gathers whom the rider passes, so that a whole group is told of at once. */
export class PassedRiders {
  #names: string[] = [];
  #sinceS = 0;

  add(name: string, timeS: number): void {
    if (this.#names.length === 0) this.#sinceS = timeS;
    if (!this.#names.includes(name)) this.#names.push(name);
  }

  /** Whether the first of them was passed long enough ago to tell of all. */
  isDue(timeS: number): boolean {
    return this.#names.length > 0 && timeS - this.#sinceS >= gatherS;
  }

  take(): readonly string[] {
    const names = this.#names;
    this.#names = [];
    return names;
  }
}

/** The first two names, and the number of all others. */
export const shortNames = (names: readonly string[]): string =>
  names.length > 2 ? `${names[0]}, ${names[1]} +${names.length - 2}` : names.join(", ");

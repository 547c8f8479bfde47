const gatherS = 1.2;
/** Riders in a line are passed one by one: after the first, the others come together. */
const pauseS = 12;

/** Gathers whom the rider passes, so that a whole group is told of at once. */
export class PassedRiders {
  #names: string[] = [];
  #sinceS = 0;
  #toldS = -Infinity;

  add(name: string, timeS: number): void {
    if (this.#names.length === 0) this.#sinceS = timeS;
    if (!this.#names.includes(name)) this.#names.push(name);
  }

  /** Somebody is ahead again before anybody was told. */
  forget(name: string): void {
    const at = this.#names.indexOf(name);
    if (at >= 0) this.#names.splice(at, 1);
  }

  /** Whether they have been waiting long enough. */
  isDue(timeS: number): boolean {
    return this.#names.length > 0 && timeS - this.#sinceS >= gatherS && timeS - this.#toldS >= pauseS;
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

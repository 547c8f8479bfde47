const degree = Math.PI / 180;

/**
 * Lets a rider look about now and then. The four phases come from the hash of their name, so that no two riders turn
 * their heads together.
 */
export class Glances {
  /** Turn of the head in radians: to the left, and down. */
  yaw = 0;
  pitch = 0;
  readonly #a: number;
  readonly #b: number;
  readonly #c: number;
  readonly #d: number;

  constructor(hash: number) {
    const phase = (k: number) => (((hash >>> (7 * k)) & 127) / 127) * 2 * Math.PI;
    this.#a = phase(0);
    this.#b = phase(1);
    this.#c = phase(2);
    this.#d = phase(3);
  }

  /**
   * Takes the time in an object, and has the smoothing written out twice: numbers that are handed on leave garbage, in
   * every frame of every rider.
   */
  advance(clock: { readonly timeS: number }): void {
    const { timeS } = clock;
    const aside = (0.6 * Math.sin(0.07 * timeS + this.#a) + 0.4 * Math.sin(0.17 * timeS + this.#b) - 0.85) / 0.12;
    const down = (0.6 * Math.sin(0.06 * timeS + this.#c) + 0.4 * Math.sin(0.15 * timeS + this.#d) - 0.85) / 0.12;
    this.yaw =
      aside <= 0
        ? 0
        : 12 * degree * (aside < 1 ? aside * aside * (3 - 2 * aside) : 1) * Math.sin(0.05 * timeS + this.#b + this.#c);
    this.pitch = down <= 0 ? 0 : 8 * degree * (down < 1 ? down * down * (3 - 2 * down) : 1);
  }
}

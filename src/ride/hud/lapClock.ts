/** Time since the present lap began. */
export class LapClock {
  #lap = -1;
  #startS = 0;

  update(lap: number, timeS: number): number {
    if (lap !== this.#lap) this.#startS = this.#lap < 0 ? 0 : timeS;
    this.#lap = lap;
    this.#startS = Math.min(this.#startS, timeS);
    return timeS - this.#startS;
  }
}

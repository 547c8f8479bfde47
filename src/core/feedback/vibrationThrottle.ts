const leastGapMs = 600;
const pauseMs = 200;

/** Lets one vibration of the controllers end before the next: their pulses would mix, and nobody could tell them apart. */
export class VibrationThrottle {
  #ms = 0;
  #atMs = -Infinity;

  /** Returns for how long they may vibrate now, 0 for not at all. */
  take(ms: number, nowMs: number): number {
    if (!(ms > 0) || nowMs - this.#atMs < Math.max(leastGapMs, this.#ms + pauseMs)) return 0;
    this.#ms = ms;
    this.#atMs = nowMs;
    return ms;
  }
}

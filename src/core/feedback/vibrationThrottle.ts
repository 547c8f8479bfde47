const leastGapMs = 600;
const pauseMs = 200;

/**
 * Lets one vibration of the controllers end before the next. Otherwise their pulses would mix, and nobody could tell
 * them apart.
 */
export class VibrationThrottle {
  /** Length of the last vibration. */
  lastMs = 0;
  #atMs = -Infinity;

  /** Returns for how many milliseconds the controllers may vibrate now, 0 for not at all. */
  take(ms: number, nowMs: number): number {
    if (!(ms > 0) || nowMs - this.#atMs < Math.max(leastGapMs, this.lastMs + pauseMs)) return 0;
    this.lastMs = ms;
    this.#atMs = nowMs;
    return ms;
  }
}

/** A sensor's count of revolutions, and its own clock at the last one. Both start again at 0 when they are full. */
export interface RevEvent {
  revs: number;
  time: number;
}

const timeModulus = 0x10000;

/** Turns what a sensor has counted into revolutions per minute. */
export class RevCounter {
  readonly #ticksPerS: number;
  readonly #revModulus: number;
  readonly #idleMs: number;
  readonly #maxRpm: number;
  #previous: RevEvent | null = null;
  /** When the sensor's count or clock last moved. Some sensors' clocks stand still with the last turn, others go on. */
  #lastNewsAt = 0;
  #lastTurnAt = 0;
  #rpm = 0;

  /** `bits`: width of the revolution count. Rates above `maxRpm` are glitches. */
  constructor(ticksPerS: number, bits: number, idleMs = 2500, maxRpm = 400) {
    this.#ticksPerS = ticksPerS;
    this.#revModulus = 2 ** bits;
    this.#idleMs = idleMs;
    this.#maxRpm = maxRpm;
  }

  /**
   * Takes an event that came at `now` (in ms), and returns the revolutions per minute. Sensors repeat their last event
   * while nothing turns.
   */
  update(event: RevEvent, now: number): number {
    const previous = this.#previous;
    this.#previous = event;
    if (!previous) {
      this.#lastTurnAt = this.#lastNewsAt = now;
      return this.#rpm;
    }
    const revs = (event.revs - previous.revs + this.#revModulus) % this.#revModulus;
    const told = (event.time - previous.time + timeModulus) % timeModulus;
    // After a pause, the sensor's 16-bit clock may have wrapped around, even more than once: the program's clock tells
    // how often.
    const passed = ((now - this.#lastNewsAt) / 1000) * this.#ticksPerS;
    const ticks = told + Math.max(0, Math.round((passed - told) / timeModulus)) * timeModulus;
    if (revs > 0 || told > 0) this.#lastNewsAt = now;
    if (revs > 0 && ticks > 0) {
      const rpm = (revs / (ticks / this.#ticksPerS)) * 60;
      if (rpm <= this.#maxRpm) {
        this.#rpm = rpm;
        this.#lastTurnAt = now;
      }
    } else if (now - this.#lastTurnAt > this.#idleMs) {
      this.#rpm = 0;
    }
    return this.#rpm;
  }

  reset(): void {
    this.#previous = null;
    this.#rpm = 0;
  }
}

export const crankCounter = () => new RevCounter(1024, 16);
/** A wheel turns faster than any crank: 1000 rpm are 126 km/h. */
export const wheelCounter = (ticksPerS: number) => new RevCounter(ticksPerS, 32, 2500, 1000);

const wheelCircumferenceM = 2.105;
export const wheelSpeedKmh = (rpm: number) => (rpm / 60) * wheelCircumferenceM * 3.6;

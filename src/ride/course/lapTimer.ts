export interface LapResult {
  /** Number of the lap, from 1. */
  n: number;
  timeS: number;
  /** `all` beats every earlier lap of this course, `ride` those of this ride. */
  record: "all" | "ride" | null;
  prevBestS: number | null;
  /** Whether the rider took a side road or others helped them along. Such a lap sets no record of the course. */
  short: boolean;
}

const shortestLapS = 20;

export class LapTimer {
  #bestS: number | null;
  #rideBestS: number | null = null;
  #lap = 1;
  #startS = 0;
  #short = false;
  #finished = false;

  /** `bestS` is the course's best lap so far, if any. */
  constructor(bestS: number | null) {
    this.#bestS = bestS !== null && bestS > 0 && Number.isFinite(bestS) ? bestS : null;
  }

  /** The lap that has just ended, if one has. */
  update(lap: number, timeS: number, short: boolean): LapResult | null {
    if (this.#finished) return null;
    this.#short ||= short;
    if (lap <= this.#lap) return null;
    const result = this.close(timeS);
    this.#lap = lap;
    this.#startS = timeS;
    this.#short = short;
    return result;
  }

  finish(timeS: number): LapResult | null {
    if (this.#finished) return null;
    this.#finished = true;
    return this.close(timeS);
  }

  close(endS: number): LapResult | null {
    const timeS = endS - this.#startS;
    if (timeS < shortestLapS) return null;
    const prevBestS = this.#bestS;
    const result: LapResult = { n: this.#lap, timeS, record: null, prevBestS, short: this.#short };
    if (this.#short) return result;
    if (prevBestS !== null && timeS < prevBestS) result.record = "all";
    else if (this.#rideBestS !== null && timeS < this.#rideBestS) result.record = "ride";
    this.#bestS = Math.min(prevBestS ?? Infinity, timeS);
    this.#rideBestS = Math.min(this.#rideBestS ?? Infinity, timeS);
    return result;
  }
}

/** Lets a value through to the sound only when somebody could hear the difference, and not too often. */
export class ParamGate {
  #last = NaN;
  #atS = -1e9;

  /** `abs` and `rel` (a share of the last value): less than both is no difference. */
  constructor(private readonly abs: number, private readonly rel: number, private readonly minGapS = 0.05) {}

  want(value: number, timeS: number): boolean {
    if (!Number.isFinite(value) || !Number.isFinite(timeS) || timeS - this.#atS < this.minGapS) return false;
    const isSilenced = value === 0 && this.#last !== 0;
    if (!isSilenced && Math.abs(value - this.#last) <= Math.max(this.abs, this.rel * Math.abs(this.#last))) return false;
    this.#last = value;
    this.#atS = timeS;
    return true;
  }
}

/** Lets a value through to the sound only when somebody could hear the difference, and not too often. */
export class ParamGate {
  #last = NaN;
  #atS = -1e9;

  /**
   * Changes count only if they exceed both `abs` and `rel`, a share of the last value. A change to 0 counts however
   * small it is.
   */
  constructor(
    private readonly abs: number,
    private readonly rel: number,
    private readonly minGapS = 0.05,
  ) {}

  want(value: number, timeS: number): boolean {
    if (!Number.isFinite(value) || !Number.isFinite(timeS) || timeS - this.#atS < this.minGapS) return false;
    const isSilenced = value === 0 && this.#last !== 0;
    if (!isSilenced && Math.abs(value - this.#last) <= Math.max(this.abs, this.rel * Math.abs(this.#last)))
      return false;
    this.#last = value;
    this.#atS = timeS;
    return true;
  }
}

/** An audio parameter that follows a live value, and is set only when the difference can be heard. */
export class GatedParam {
  readonly #gate: ParamGate;

  constructor(
    private readonly param: AudioParam,
    abs = 0.001,
    rel = 0.02,
  ) {
    this.#gate = new ParamGate(abs, rel);
  }

  set(value: number, timeS: number, timeConstantS: number): void {
    if (this.#gate.want(value, timeS)) this.param.setTargetAtTime(value, timeS, timeConstantS);
  }
}

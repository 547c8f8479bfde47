const clearlyM = 1.5;
/** Seconds after the start without any news: until then, everybody passes everybody. */
export const quietStartS = 5;
const quietS = 8;

/** Notices when the rider passes somebody, or is passed. */
export class PassWatch {
  /** 1 while they are ahead of the rider, −1 behind. */
  #side = 0;
  #lastS = -1e9;

  update(aheadM: number, timeS: number, racing: boolean): "overtake" | "overtaken" | null {
    const side = aheadM > clearlyM ? 1 : aheadM < -clearlyM ? -1 : this.#side;
    const passes =
      this.#side !== 0 && side !== this.#side && racing && timeS >= quietStartS && timeS - this.#lastS >= quietS;
    this.#side = side;
    if (!passes) return null;
    this.#lastS = timeS;
    return side > 0 ? "overtaken" : "overtake";
  }

  /** Begins anew after somebody was out of sight: wherever they are next, nobody has passed anybody. */
  forget(): void {
    this.#side = 0;
  }
}

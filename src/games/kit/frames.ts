import { clamp } from "../../core/numbers";

const [fullCap, reducedCap] = [2, 1.5];

/** Seconds from which a frame counts as a standstill: nobody can play by pictures that take longer. */
export const slowestFrameS = 0.5;

/**
 * The longest time by which a frame may move a game on, if it took `tookS` and the frame before it moved the game by
 * `passedS`. So a machine that is always slow keeps time with legs and music, while a standstill moves a game by only a
 * tenth of a second.
 */
export const longestFrameS = (passedS: number, tookS = 0): number =>
  tookS > slowestFrameS ? 0.1 : clamp(2 * passedS, 0.1, slowestFrameS);

/** Whether a device has few cores or little memory; 0 stands for an unknown value. */
export const isWeakDevice = (cores: number, memoryGb: number): boolean =>
  (cores >= 1 && cores <= 4) || (memoryGb > 0 && memoryGb <= 2);

/**
 * Width of a layout pixel in pixels of the page. It grows with screens of more than 1920 × 1080: what games write is
 * read from a bike, and a television stands far away.
 */
export const layoutGrowth = (width: number, height: number): number =>
  Math.max(1, Math.min(Math.max(width, height) / 1920, Math.min(width, height) / 1080));

/** Limits the pixel ratio: lowers it where a machine can't keep up, and raises it again once there is room to spare. */
export class PixelRatioGovernor {
  cap: number;
  ema = 1000 / 60;
  work = 0;
  switches = 0;
  #slowS = 0;
  #fastS = 0;

  constructor(lowEnd = false) {
    this.cap = lowEnd ? reducedCap : fullCap;
  }

  dpr(deviceRatio: number): number {
    return Math.min(this.cap, Number.isFinite(deviceRatio) && deviceRatio > 0 ? deviceRatio : 1);
  }

  /** Returns whether the limit has changed. */
  frame(frameMs: number, workMs: number): boolean {
    if (!(frameMs > 0 && frameMs <= 250)) return false;
    const dt = frameMs / 1000;
    const share = Math.min(1, dt / 0.5);
    this.ema += (frameMs - this.ema) * share;
    if (Number.isFinite(workMs) && workMs >= 0) this.work += (workMs - this.work) * share;
    this.#slowS = this.ema > 20 ? this.#slowS + dt : 0;
    this.#fastS = this.ema < 18 && this.work < 6 ? this.#fastS + dt : 0;
    if (this.cap > reducedCap && this.#slowS >= 3) return this.#switchTo(reducedCap);
    return this.cap < fullCap && this.switches < 2 && this.#fastS >= 20 && this.#switchTo(fullCap);
  }

  #switchTo(cap: number): true {
    this.cap = cap;
    this.switches++;
    this.#slowS = this.#fastS = 0;
    return true;
  }
}

/** Cuts time into equal steps, so that games run alike on every display. What a long stall leaves is dropped. */
export class FixedStepper {
  #rest = 0;

  constructor(
    readonly step = 1 / 120,
    readonly maxSteps = 12,
  ) {}

  /** Time that has passed since the last step. */
  get aheadS(): number {
    return this.#rest;
  }

  reset(): void {
    this.#rest = 0;
  }

  advance(dt: number, run: (step: number) => void): number {
    this.#rest += Math.max(0, dt);
    let steps = 0;
    // The tolerance lets two halves of a step add up to a whole one, whatever rounding does.
    while (this.#rest >= this.step - 1e-9 && steps < this.maxSteps) {
      this.#rest -= this.step;
      steps++;
      run(this.step);
    }
    this.#rest = steps === this.maxSteps ? 0 : Math.max(0, this.#rest);
    return steps;
  }
}

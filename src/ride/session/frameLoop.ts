import { clamp } from "../../core/numbers";
import type { RidePage } from "./ridePage";

/** Longest frame of a page that draws quickly. One that takes longer counts as a standstill. */
const hitchS = 1;
/** Longest frame on a machine that is always slow: nobody rides for longer without seeing the road. */
const slowestFrameS = 5;
/** Seconds by which the world moves on after a standstill. */
const standstillS = 0.1;

/** Runs a step in every frame of a page that somebody looks at. */
export class FrameLoop {
  #request: number | null = null;
  #lastMs = 0;
  #lastFrameS = 0;

  /**
   * `step` gets the time since the last frame, so that a slow machine keeps time with the trainer; after a standstill
   * it gets a tenth of a second. `passedS` is the time that it really was.
   */
  constructor(
    private readonly page: RidePage,
    private readonly step: (stepS: number, passedS: number) => void,
  ) {}

  start(): void {
    if (this.#request !== null || this.page.isHidden()) return;
    this.#lastMs = this.page.steadyMs();
    this.#lastFrameS = 0;
    this.#next();
  }

  stop(): void {
    if (this.#request !== null) this.page.cancelFrame(this.#request);
    this.#request = null;
  }

  #next(): void {
    this.#request = this.page.requestFrame(this.#frame);
  }

  readonly #frame = (stampMs: number): void => {
    // Asks for the next frame first, so that a frame that fails isn't the last one.
    this.#next();
    const frameS = Math.max(0, (stampMs - this.#lastMs) / 1000);
    const stoodStill = frameS > clamp(2 * this.#lastFrameS, hitchS, slowestFrameS);
    this.#lastMs = stampMs;
    this.#lastFrameS = frameS;
    this.step(stoodStill ? standstillS : frameS, frameS);
  };
}

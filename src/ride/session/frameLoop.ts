import { clamp } from "../../core/numbers";
import type { RidePage } from "./ridePage";

/** What a page that draws quickly may take for a frame before it counts as having stood still. */
const hitchS = 1;
/** On a machine that is always slow, a frame may take longer; but nobody rides that long without seeing the road. */
const slowestFrameS = 5;
/** How far the world moves after it. */
const standstillS = 0.1;

/** Runs a step in every frame of a page that somebody looks at. */
export class FrameLoop {
  #request: number | null = null;
  #lastMs = 0;
  #lastFrameS = 0;

  /** `step` gets the time since the last frame, so that a slow machine keeps time with the trainer; after a standstill it gets a tenth of a second. `passedS` is the time that it really was. */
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
    // First of all, so that a frame that fails isn't the last one.
    this.#next();
    const frameS = Math.max(0, (stampMs - this.#lastMs) / 1000);
    const stoodStill = frameS > clamp(2 * this.#lastFrameS, hitchS, slowestFrameS);
    this.#lastMs = stampMs;
    this.#lastFrameS = frameS;
    this.step(stoodStill ? standstillS : frameS, frameS);
  };
}

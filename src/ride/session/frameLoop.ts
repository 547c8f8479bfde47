import { clamp } from "../../core/numbers";
import type { RidePage } from "./ridePage";

const longestStepS = 0.1;

/** Runs a step in every frame of a page that somebody looks at. */
export class FrameLoop {
  #request: number | null = null;
  #lastMs = 0;

  /** `step` gets at most a tenth of a second, however long the page stood still. */
  constructor(private readonly page: RidePage, private readonly step: (stepS: number) => void) {}

  start(): void {
    if (this.#request !== null || this.page.isHidden()) return;
    this.#lastMs = this.page.steadyMs();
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
    const stepS = clamp((stampMs - this.#lastMs) / 1000, 0, longestStepS);
    this.#lastMs = stampMs;
    this.step(stepS);
  };
}

import { finiteOr, roundTo } from "../../core/numbers";
import { bestMean } from "../analysis/power";
import { SecondMeans } from "./secondMeans";

export const rampTestDefaults = { startW: 100, stepW: 20, stepS: 60, minCadence: 60, lowCadenceS: 5 } as const;
export type RampTestSettings = { readonly [Key in keyof typeof rampTestDefaults]: number };

/** How the test ended: the legs gave up, or the rider pressed a button. */
export type TestEnd = "cadence" | "manual";

export const rampFtp = (bestMinuteW: number): number => roundTo(0.75 * bestMinuteW);

/** Every minute a little harder, until it can't be held any more. */
export class RampTest {
  elapsedS = 0;
  over = false;
  reason: TestEnd | null = null;
  /** How long the cadence has been too low. */
  lowS = 0;
  /** Whether the rider has got going: only then does a low cadence end the test. */
  armed = false;
  readonly #means = new SecondMeans();

  constructor(readonly settings: RampTestSettings = rampTestDefaults) {}

  /** Mean watts of each full second. */
  get power(): readonly number[] {
    return this.#means.values;
  }
  /** Current step, counted from 0. */
  get step(): number {
    return Math.floor(this.elapsedS / this.settings.stepS);
  }
  get targetW(): number {
    return this.targetOf(this.step);
  }
  get stepRemainingS(): number {
    return this.settings.stepS - (this.elapsedS % this.settings.stepS);
  }

  get bestMinuteW(): number | null {
    const mean = bestMean(this.power, 60);
    return mean === null ? null : roundTo(mean);
  }

  get ftpW(): number | null {
    const { bestMinuteW } = this;
    return bestMinuteW === null ? null : rampFtp(bestMinuteW);
  }

  targetOf(step: number): number {
    return this.settings.startW + step * this.settings.stepW;
  }

  feed(dtS: number, powerW: number, cadenceRpm: number): void {
    if (this.over || !(dtS > 0)) return;
    this.elapsedS += dtS;
    this.#means.add(dtS, finiteOr(powerW, 0));
    if (cadenceRpm >= this.settings.minCadence) {
      this.armed = true;
      this.lowS = 0;
    } else if (this.armed) {
      this.lowS += dtS;
      if (this.lowS >= this.settings.lowCadenceS) this.end("cadence");
    }
  }

  /** Ends the test. Only the first call counts. */
  end(reason: TestEnd): void {
    if (this.over) return;
    this.over = true;
    this.reason = reason;
  }
}

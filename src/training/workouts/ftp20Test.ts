import { lerp } from "../../core/easing";
import { roundTo } from "../../core/numbers";
import { translate } from "../../i18n/translate";
import { meanOf } from "../analysis/power";
import { SecondMeans } from "./secondMeans";

export const ftp20Defaults = { warmS: 600, testS: 1200, coolS: 300, warmFrom: 0.5, warmTo: 0.75, coolF: 0.45 } as const;
export type Ftp20Settings = { readonly [Key in keyof typeof ftp20Defaults]: number };
export type Ftp20Phase = "warm" | "test" | "cool" | "done";

const nextPhase: Record<Ftp20Phase, Ftp20Phase> = { warm: "test", test: "cool", cool: "done", done: "done" };

export const ftp20PhaseName = (phase: Ftp20Phase): string =>
  translate(phase === "warm" ? "Aufwärmen" : phase === "test" ? "20 Minuten" : "Ausrollen");

export const ftpFrom20Min = (avgW: number): number => roundTo(0.95 * avgW);
/** Watts to aim at during the 20 minutes. */
export const ftp20GuideW = (ftpW: number): number => roundTo(ftpW / 0.95, 5);

/** Warm up, ride as hard as can be held for 20 minutes, cool down. */
export class Ftp20Test {
  phase: Ftp20Phase = "warm";
  phaseS = 0;
  readonly #means = new SecondMeans();

  constructor(readonly settings: Ftp20Settings = ftp20Defaults) {}

  /** Mean watts of each full second of the 20 minutes. */
  get power(): readonly number[] {
    return this.#means.values;
  }
  get phaseRemainingS(): number {
    return Math.max(0, this.lengthOf(this.phase) - this.phaseS);
  }
  get over(): boolean {
    return this.phase === "done";
  }
  get complete(): boolean {
    return this.power.length >= this.settings.testS;
  }
  get avgW(): number | null {
    return this.power.length > 0 ? roundTo(meanOf(this.power)) : null;
  }
  get ftpW(): number | null {
    return this.complete ? this.projectedFtpW : null;
  }

  get projectedFtpW(): number | null {
    const { avgW } = this;
    return avgW === null ? null : ftpFrom20Min(avgW);
  }

  lengthOf(phase: Ftp20Phase): number {
    const { warmS, testS, coolS } = this.settings;
    return { warm: warmS, test: testS, cool: coolS, done: 0 }[phase];
  }

  /** Rides on for `dtS` seconds. Returns whether another phase has begun. */
  feed(dtS: number, powerW: number): boolean {
    const before = this.phase;
    const watts = Number.isFinite(powerW) ? Math.max(0, powerW) : 0;
    for (let leftS = dtS; leftS > 0 && !this.over;) {
      const pieceS = Math.min(leftS, this.phaseRemainingS);
      if (this.phase === "test") this.#means.add(pieceS, watts);
      this.phaseS += pieceS;
      leftS -= pieceS;
      if (this.phaseRemainingS <= 1e-9) this.#begin(nextPhase[this.phase]);
    }
    return this.phase !== before;
  }

  skipWarmup(): void {
    if (this.phase === "warm") this.#begin("test");
  }

  /** Watts that the trainer holds; null during the 20 minutes, which are ridden freely. */
  targetW(ftpW: number): number | null {
    const { warmS, warmFrom, warmTo, coolF } = this.settings;
    if (this.phase === "test") return null;
    if (this.phase !== "warm") return roundTo(ftpW * coolF, 5);
    return roundTo(ftpW * lerp(warmFrom, warmTo, warmS > 0 ? Math.min(1, this.phaseS / warmS) : 1), 5);
  }

  /** Compares the current power with the mean so far; null while that tells little. */
  pace(currentW: number): "low" | "even" | "high" | null {
    const { avgW } = this;
    if (this.phase !== "test" || this.power.length < 60 || !avgW) return null;
    const off = (currentW - avgW) / avgW;
    return off > 0.06 ? "high" : off < -0.06 ? "low" : "even";
  }

  /** Evenness of the power in percent: 100 when every minute was like the others. */
  get evenness(): number | null {
    const minutes = Array.from({ length: Math.floor(this.power.length / 60) }, (_, i) =>
      meanOf(this.power.slice(i * 60, i * 60 + 60)),
    );
    const mean = meanOf(minutes);
    if (minutes.length < 2 || mean <= 0) return null;
    const deviation = Math.sqrt(meanOf(minutes.map((minute) => (minute - mean) ** 2)));
    return Math.max(0, roundTo(100 - (deviation / mean) * 100));
  }

  #begin(phase: Ftp20Phase): void {
    this.phase = phase;
    this.phaseS = 0;
    this.#means.dropRest();
  }
}

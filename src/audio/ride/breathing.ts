import { approach } from "../../core/easing";
import { finiteOr } from "../../core/numbers";
import { clamp01, dbToGain } from "../mixer/curves";
import { playNoise, type VoiceOut } from "../synth/voice";
import type { SoundFrameState } from "./soundFrame";

/** How hard the rider breathes, from 0 (unheard) to 1. Power or heart rate decides, whichever is higher. */
export function breathEffort({
  powerW,
  ftpW,
  heartRateBpm,
}: Pick<SoundFrameState, "powerW" | "ftpW" | "heartRateBpm">): number {
  const legs = clamp01((finiteOr(powerW, 0) / (ftpW > 0 ? ftpW : 200) - 0.9) / 0.4);
  const heart = heartRateBpm === null ? 0 : clamp01((heartRateBpm - 162) / 22);
  return Math.max(legs, heart);
}

/** Gain without which wind and tyres would cover every breath. */
const overTyresDb = 5;

/** Breaths per minute. */
export const breathRate = (level: number): number => 24 + 24 * clamp01(level);
export const breathGain = (level: number): number => (level > 0 ? 0.018 + 0.03 * level : 0);

/** The rider's own breath when it gets hard. */
export class Breathing {
  #level = 0;
  #nextS = 0;

  /** `out` returns where the sound goes, or null while nothing may sound. */
  update(stepS: number, state: SoundFrameState, isOn: boolean, random: () => number, out: () => VoiceOut | null): void {
    const isHeard = isOn && (state.phase === "ride" || state.phase === "finish");
    const effort = isHeard ? breathEffort(state) : 0;
    this.#level = approach(this.#level, effort, stepS, effort > this.#level ? 3 : 6);
    if (!isHeard || this.#level < 0.02) {
      this.#nextS = Math.min(this.#nextS, 0.5);
      return;
    }
    this.#nextS -= stepS;
    if (this.#nextS > 0) return;
    const periodS = (this.#nextS = (60 / breathRate(this.#level)) * (0.9 + 0.2 * random()));
    const where = out();
    if (where) breathe(where, periodS, breathGain(this.#level) * dbToGain(overTyresDb), random);
  }
}

function breathe(out: VoiceOut, periodS: number, gain: number, random: () => number): void {
  const inS = 0.36 * periodS;
  for (const { at, lengthS, hz, q, peak } of [
    { at: 0, lengthS: inS, hz: 1500, q: 1.2, peak: 0.6 * gain },
    { at: inS + 0.04, lengthS: 0.5 * periodS, hz: 800, q: 0.9, peak: gain },
  ]) {
    playNoise(out, {
      at,
      peak,
      attackS: 0.35 * lengthS,
      holdS: 0.45 * lengthS,
      sinkS: 0.2 * lengthS,
      lengthS: lengthS + 0.05,
      soft: true,
      filter: { type: "bandpass", hz: hz * (0.92 + 0.16 * random()), q },
    });
  }
}

import { clamp } from "../../../core/numbers";
import { seededRandom } from "../../space/random";
import type { TimeOfDay, Weather } from "./records";
import { weatherEvents } from "./weatherEvents";

/**
 * How strong a thunderstorm a world gets, 0 to 1: rain always has one from evening to night, and by day in a third of
 * the worlds.
 */
export function stormChance(weather: Weather, time: TimeOfDay, seed: number): number {
  if (weather !== "rain") return 0;
  const chance = seededRandom((seed ^ 0x5bd1e995) >>> 0)();
  if (time === "evening" || time === "dusk" || time === "night") return 0.75 + 0.25 * chance;
  return chance < 1 / 3 ? 0.55 + 1.2 * chance : 0;
}

interface Pulse {
  afterS: number;
  strength: number;
}

const strikeS = 1.6;

/** Lets lightning strike now and then, and tells how bright the sky is with it. */
export class LightningStorm {
  readonly strength: number;
  /** How bright the flash is at this moment, 0 to 1. */
  flash = 0;
  /** Distance of the last strike, in metres. */
  lastDistance = 0;
  time = 0;
  /** Value of `time` at the next strike. */
  next: number;
  #strike: { startS: number; peak: number; pulses: readonly Pulse[] } | undefined;
  readonly #random: () => number;

  constructor(strength: number, seed: number) {
    this.strength = clamp(strength, 0, 1);
    this.#random = seededRandom((seed * 7919 + 17) >>> 0);
    this.next = 5 + 9 * this.#random();
  }

  get active(): boolean {
    return this.strength > 0;
  }

  update(stepS: number): number {
    if (!this.active) return (this.flash = 0);
    this.time += stepS;
    if (this.time >= this.next) this.strike();
    const strike = this.#strike;
    if (!strike) return (this.flash = 0);
    const ageS = this.time - strike.startS;
    // The sky glows on for a moment.
    let brightest = ageS > 0 ? 0.18 * Math.exp(-ageS / 0.35) : 0;
    for (const { afterS, strength } of strike.pulses) {
      const since = ageS - afterS;
      if (since >= 0) brightest = Math.max(brightest, strength * Math.min(1, since / 0.018) * Math.exp(-since / 0.07));
    }
    if (ageS > strikeS) this.#strike = undefined;
    return (this.flash = strike.peak * brightest);
  }

  strike(): void {
    const random = this.#random;
    const distanceM = 300 * 20 ** random();
    const pulses: Pulse[] = [{ afterS: 0, strength: 1 }];
    if (random() < 0.7) {
      for (let more = 1 + Math.floor(2.5 * random()); more > 0; more--) {
        pulses.push({ afterS: pulses.at(-1)!.afterS + 0.07 + 0.12 * random(), strength: 0.45 + 0.55 * random() });
      }
    }
    this.#strike = { startS: this.time, peak: Math.min(1, 1.15 / (1 + (distanceM / 1400) ** 1.1)), pulses };
    this.lastDistance = distanceM;
    this.next = this.time + (8 + 17 * random()) * (1.6 - 0.6 * this.strength);
    for (const tell of weatherEvents.onLightning) {
      try {
        tell(distanceM);
      } catch (error) {
        console.error("Nobody heard the lightning.", error);
      }
    }
  }
}

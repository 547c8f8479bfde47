import { lerp, smoothUnit } from "../easing";
import { clamp } from "../numbers";
import type { LiveValues, TrainerCommand } from "../records";

/** Follows a target no faster than its rate. Without a value it starts at the target. */
export class RateLimiter {
  #ratePerS: number;
  #value: number | null = null;

  constructor(ratePerS: number) {
    this.#ratePerS = ratePerS;
  }

  get current(): number | null {
    return this.#value;
  }

  setRate(ratePerS: number): void {
    this.#ratePerS = ratePerS;
  }

  reset(value: number | null = null): void {
    this.#value = value;
  }

  step(target: number, stepS: number): number {
    const from = this.#value ?? target;
    const most = this.#ratePerS * stepS;
    return (this.#value = from + clamp(target - from, -most, most));
  }
}

/** Held watts are the heavier the slower the legs: who stays below this would be stuck there. */
export const freeLegsRpm = 35;

const legsLaunchAfterS = { ride: Infinity, stand: 2, areStuck: 3, mayRest: 6 };

/** Stuck legs start anew like after a stop. */
export function legsAtWatts({
  powerW,
  cadenceRpm,
  cadenceSource,
  trainerSpeedKmh,
}: LiveValues): keyof typeof legsLaunchAfterS {
  // Who gives power rides, also where a sensor misses it.
  if (cadenceRpm < 5) return powerW < 5 && trainerSpeedKmh < 3 ? "stand" : "ride";
  // An estimated cadence may be half the real one, in another gear. So only very slow legs are stuck there, and only those that press with 60 Nm.
  if (cadenceSource === "estimate") return cadenceRpm < 23 && powerW > 6 * cadenceRpm ? "areStuck" : "ride";
  if (cadenceRpm >= freeLegsRpm) return "ride";
  // Legs at rest often read as slow ones for some seconds, but then the wheel is faster than those could make it.
  return trainerSpeedKmh > 0.5 * cadenceRpm ? "mayRest" : "areStuck";
}

/** Softens the resistance after a standstill, so that the first turn of the pedals is easy. */
export class LaunchRamp {
  #factor = 1;
  #stoodS = 0;

  /** 0 while standing, 1 from 10 s of riding on. */
  get factor(): number {
    return this.#factor;
  }

  update(stepS: number, cadenceRpm: number, trainerSpeedKmh: number): void {
    this.follow(stepS, cadenceRpm < 5 && trainerSpeedKmh < 3 ? "stand" : "ride");
  }

  follow(stepS: number, legs: keyof typeof legsLaunchAfterS): void {
    this.#stoodS = legs === "ride" ? 0 : this.#stoodS + stepS;
    if (this.#stoodS >= legsLaunchAfterS[legs]) this.#factor = 0;
    if (legs === "ride") this.#factor = Math.min(1, this.#factor + stepS / 10);
  }
}

/** Starts at 1 % or the least watts. What is gentler than that, like a descent, stays as it is. */
export function applyLaunchRamp(command: TrainerCommand, factor: number, minErgWatt: number): TrainerCommand {
  if (factor >= 1) return command;
  const share = smoothUnit(factor);
  switch (command.kind) {
    case "sim":
      return { ...command, gradePct: lerp(Math.min(command.gradePct, 1), command.gradePct, share) };
    case "erg":
      return { ...command, watts: Math.round(lerp(Math.min(command.watts, minErgWatt), command.watts, share)) };
    case "resistance":
      return command;
  }
}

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

/** Cadence below which held watts trap a rider: the slower the legs, the harder it gets to turn the pedals. */
export const freeLegsRpm = 35;

const legsLaunchAfterS = { ride: Infinity, stand: 2, areStuck: 3, mayRest: 6 };

/**
 * Tells from the live values what the legs do while the trainer holds watts. Those that are stuck get a gentle start,
 * as after a stop.
 */
export function legsAtWatts({
  powerW,
  cadenceRpm,
  cadenceSource,
  trainerSpeedKmh,
}: LiveValues): keyof typeof legsLaunchAfterS {
  // Power means that the rider pedals, even if the cadence sensor reports nothing.
  if (cadenceRpm < 5) return powerW < 5 && trainerSpeedKmh < 3 ? "stand" : "ride";
  // An estimated cadence may be only half the real one, if the bike is in another gear. So legs count as stuck only
  // when they are very slow and press hard, with some 60 Nm or more.
  if (cadenceSource === "estimate") return cadenceRpm < 23 && powerW > 6 * cadenceRpm ? "areStuck" : "ride";
  if (cadenceRpm >= freeLegsRpm) return "ride";
  // After the legs stop, a slow cadence is often reported for some seconds. The wheel is then faster than such legs
  // could turn it.
  return trainerSpeedKmh > 0.5 * cadenceRpm ? "mayRest" : "areStuck";
}

/** Softens the resistance after a standstill, so that the first turn of the pedals is easy. */
export class LaunchRamp {
  #factor = 1;
  #stoodS = 0;

  /** 0 after some seconds of standing or of stuck legs, and back to 1 after 10 s of riding. */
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

/**
 * Softens a command after a stop: it starts at 1 % or the minimum watts. Anything gentler, such as a descent, stays as
 * it is, and so does a resistance level.
 */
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

import { lerp, smoothUnit } from "../easing";
import { clamp } from "../numbers";
import type { TrainerCommand } from "../records";

/** Follows a target no faster than its rate. Without a value it starts at the target. */
export class RateLimiter {
  #ratePerS: number;
  #value: number | null = null;

  constructor(ratePerS: number) {
    this.#ratePerS = ratePerS;
  }

  get current(): number | null { return this.#value; }

  setRate(ratePerS: number): void { this.#ratePerS = ratePerS; }

  reset(value: number | null = null): void { this.#value = value; }

  step(target: number, stepS: number): number {
    const from = this.#value ?? target;
    const most = this.#ratePerS * stepS;
    return this.#value = from + clamp(target - from, -most, most);
  }
}

/** Softens the resistance after a standstill, so that the first turn of the pedals is easy. */
export class LaunchRamp {
  #factor = 1;
  #stoodS = 0;
  #isLaunching = false;

  /** 0 while standing, 1 from 10 s of riding on. */
  get factor(): number { return this.#factor; }

  /** Held watts are the heavier the slower the legs: who falls below 35 rpm would be stuck there, and starts anew like after a stop. */
  update(stepS: number, cadenceRpm: number, trainerSpeedKmh: number, holdsWatts = false): void {
    const isStuck = holdsWatts && cadenceRpm >= 5 && cadenceRpm < 35;
    if (isStuck || (cadenceRpm < 5 && trainerSpeedKmh < 3)) {
      this.#stoodS += stepS;
      if (this.#stoodS < 2) return;
      this.#isLaunching = true;
      this.#factor = 0;
      return;
    }
    this.#stoodS = 0;
    if (!this.#isLaunching) return;
    this.#factor = Math.min(1, this.#factor + stepS / 10);
    this.#isLaunching = this.#factor < 1;
  }
}

/** Starts at 1 % or the least watts. What is gentler than that, like a descent, stays as it is. */
export function applyLaunchRamp(command: TrainerCommand, factor: number, minErgWatt: number): TrainerCommand {
  if (factor >= 1) return command;
  const share = smoothUnit(factor);
  switch (command.kind) {
    case "sim": return { ...command, gradePct: lerp(Math.min(command.gradePct, 1), command.gradePct, share) };
    case "erg": return { ...command, watts: Math.round(lerp(Math.min(command.watts, minErgWatt), command.watts, share)) };
    case "resistance": return command;
  }
}

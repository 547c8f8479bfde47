import { clamp, roundTo } from "../../core/numbers";
import type { RideTarget } from "../../core/records";
import type { TrainerLimits } from "../../core/settings";

const stepW = 5;

function ergRange({ maxWatt, minErgWatt }: TrainerLimits): [low: number, high: number] {
  return [Math.min(maxWatt, Math.max(50, minErgWatt)), maxWatt];
}

export function fixedWatts(watts: number, limits: TrainerLimits): number {
  const [low, high] = ergRange(limits);
  return Number.isFinite(watts) ? clamp(roundTo(watts, stepW), low, high) : low;
}

/** Watts to begin with: what the rider holds already, or else an easy pace. */
export function startWatts(powerW: number, ftpW: number, limits: TrainerLimits): number {
  return fixedWatts(powerW >= 50 ? powerW : 0.65 * ftpW, limits);
}

/** Lets the trainer hold fixed watts, uphill and downhill alike. */
export class ErgToggle {
  on = false;
  watts = 0;

  toggle(powerW: number, ftpW: number, limits: TrainerLimits): boolean {
    this.on = !this.on;
    if (this.on) this.watts = startWatts(powerW, ftpW, limits);
    return this.on;
  }

  step(byW: number, limits: TrainerLimits): number {
    if (this.on) this.watts = fixedWatts(this.watts + byW, limits);
    return this.watts;
  }

  /** The grade goes along with fixed watts, since it still moves the rider. */
  target(gradePct: number): RideTarget {
    return this.on ? { kind: "erg", watts: this.watts, gradePct } : { kind: "ride", gradePct };
  }
}

import { clamp } from "../../../core/numbers";

/**
 * Whether a rider stands on the pedals. Hard work lifts them out of the saddle; they sit down again at a lower power
 * than they got up at.
 */
export function standsUp(isStanding: boolean, powerW: number, cadenceRpm: number): boolean {
  if (cadenceRpm < 30) return false;
  if (isStanding) return powerW > 300;
  return powerW >= 420 || (powerW >= 340 && cadenceRpm < 78);
}

/** How hard somebody seems to work, 0 to 1. */
export function effortOf(powerW: number, cadenceRpm: number): number {
  return cadenceRpm <= 5 ? 0 : clamp(powerW / 450, 0, 1);
}

import { clamp, finiteOr } from "../../core/numbers";

export const volumeSteps = ["0", "0.4", "0.7", "1"] as const;
export type VolumeStep = (typeof volumeSteps)[number];

/** Finds the step nearest to a volume; between two, the lower one. */
export function volumeStep(volume: number): VolumeStep {
  const wanted = clamp(finiteOr(volume, 0), 0, 1);
  const distance = (step: VolumeStep) => Math.abs(Number(step) - wanted);
  return volumeSteps.reduce((best, step) => (distance(step) < distance(best) ? step : best));
}

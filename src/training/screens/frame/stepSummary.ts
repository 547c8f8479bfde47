import { roundTo } from "../../../core/numbers";
import { formatNumber } from "../../../i18n/format";
import { formatDuration } from "../../analysis/rideTexts";
import type { WorkoutStep } from "../../records";
import { stepKindName } from "../../workouts/names";

/** "200 W", or "113 > 175 W" for a step whose target changes. */
export function stepWatts({ from, to }: WorkoutStep, ftpW: number, { scale = 1, maxWatt = Infinity } = {}): string {
  const watts = (fraction: number) => formatNumber(Math.min(maxWatt, roundTo(ftpW * fraction * scale)));
  return `${from === to ? watts(from) : `${watts(from)} > ${watts(to)}`} W`;
}

/** Describes a step in one line. Its watts end at `maxWatt`, above which the trainer never goes. */
export function stepSummary(step: WorkoutStep, ftpW: number, options?: { scale?: number; maxWatt?: number }): string {
  return `${stepKindName(step.kind)} · ${formatDuration(step.durS)} · ${stepWatts(step, ftpW, options)}`;
}

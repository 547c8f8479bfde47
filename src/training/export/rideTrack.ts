import { clamp, finiteOr, roundTo } from "../../core/numbers";
import { meanOf } from "../analysis/power";
import type { RideRecord, RideSample } from "../records";

/** Seconds after the start, each later than the one before, whatever was stored. */
export function sampleSeconds(samples: readonly RideSample[]): number[] {
  let last = -1;
  return samples.map(({ s }) => (last = Math.max(last + 1, Math.floor(finiteOr(s, 0)))));
}

/** Returns distances in metres that never fall, whatever was stored. */
export function sampleDistances(samples: readonly RideSample[]): number[] {
  let last = 0;
  return samples.map(({ distanceM }) => (last = Math.max(last, finiteOr(distanceM, 0))));
}

/** Rounds a heart rate for export files; null for what they can't hold. */
export const filePulse = (bpm: number | null): number | null =>
  bpm !== null && bpm >= 1 && bpm < 254.5 ? roundTo(bpm) : null;

const meanOrNull = (values: readonly number[]) => (values.length > 0 ? meanOf(values) : null);
const maxOrNull = (values: readonly number[]) =>
  values.length > 0 ? values.reduce((most, value) => Math.max(most, value)) : null;

/** What both kinds of export file say about a ride: series for its points, and values of the whole ride. */
export interface RideTrack {
  secondsS: readonly number[];
  distancesM: readonly number[];
  watts: readonly number[];
  distanceM: number;
  workJ: number;
  avgSpeedMs: number;
  maxSpeedMs: number;
  avgHr: number | null;
  maxHr: number | null;
  /** Mean over the seconds with pedalling. */
  avgCadence: number | null;
  maxCadence: number | null;
  avgPowerW: number | null;
  maxPowerW: number | null;
}

export function rideTrack({ samples }: RideRecord): RideTrack {
  const distancesM = sampleDistances(samples);
  const distanceM = distancesM.at(-1) ?? 0;
  const watts = samples.map(({ powerW }) => clamp(roundTo(finiteOr(powerW, 0)), 0, 65_534));
  const pulses = samples.map(({ heartRateBpm }) => filePulse(heartRateBpm)).filter((bpm) => bpm !== null);
  const cadences = samples
    .map(({ cadenceRpm }) => roundTo(finiteOr(cadenceRpm, 0)))
    .filter((rpm) => rpm > 0 && rpm < 255);
  return {
    secondsS: sampleSeconds(samples),
    distancesM,
    watts,
    distanceM,
    workJ: watts.reduce((sum, powerW) => sum + powerW, 0),
    avgSpeedMs: samples.length > 0 ? distanceM / samples.length : 0,
    maxSpeedMs: samples.reduce((most, { speedMs }) => Math.max(most, finiteOr(speedMs, 0)), 0),
    avgHr: meanOrNull(pulses),
    maxHr: maxOrNull(pulses),
    avgCadence: meanOrNull(cadences),
    maxCadence: maxOrNull(cadences),
    avgPowerW: meanOrNull(watts),
    maxPowerW: maxOrNull(watts),
  };
}

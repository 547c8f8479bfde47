import { roundTo } from "../../core/numbers";
import type { RideRecord } from "../records";
import { bestPowers, meanOf, normalizedPower, trainingStress, type BestPowers } from "./power";
import { cadenceBins, hrZoneTimes, knownPulses, powerZoneTimes } from "./zones";

export interface RideAnalysis {
  durationS: number;
  distanceM: number;
  avgPowerW: number;
  maxPowerW: number;
  /** Normalised power in W. */
  np: number;
  /** Normalised power as a share of the FTP; 0 without an FTP, like `tss`. */
  intensity: number;
  tss: number;
  workKj: number;
  /** Variability: normalised power divided by mean power. 1 is perfectly even. */
  vi: number;
  /** Efficiency: normalised power divided by the mean heart rate. */
  ef: number | null;
  /** Percent by which the power per heartbeat fell from the first half of the ride to the second. */
  decouplingPct: number | null;
  avgHr: number | null;
  maxHr: number | null;
  avgCadence: number | null;
  maxCadence: number;
  avgSpeedMs: number;
  maxSpeedMs: number;
  ascentM: number;
  bests: BestPowers;
  /** Seconds in each power zone. */
  zones: readonly number[];
  hrZones: readonly number[];
  cadence: readonly number[];
}

const highest = (values: readonly number[]) => values.reduce((most, value) => Math.max(most, value), 0);
const roundedMean = (values: readonly number[]) => (values.length > 0 ? roundTo(meanOf(values)) : null);

export function analyzeRide({ samples, distanceM, ascentM }: RideRecord, ftpW: number, maxHr = 0): RideAnalysis {
  const watts = samples.map((sample) => sample.powerW);
  const rpms = samples.map((sample) => sample.cadenceRpm);
  const pulses = samples.map((sample) => sample.heartRateBpm);
  const beats = knownPulses(pulses);
  const durationS = samples.length;
  const np = normalizedPower(watts);
  const meanW = meanOf(watts);
  const avgHr = roundedMean(beats);
  return {
    durationS,
    distanceM,
    avgPowerW: roundTo(meanW),
    maxPowerW: highest(watts),
    np: roundTo(np),
    intensity: ftpW > 0 ? np / ftpW : 0,
    tss: trainingStress(durationS, np, ftpW),
    workKj: (meanW * durationS) / 1000,
    vi: meanW > 0 ? np / meanW : 0,
    ef: avgHr === null ? null : np / avgHr,
    decouplingPct: hrDecoupling(watts, pulses),
    avgHr,
    maxHr: beats.length > 0 ? highest(beats) : null,
    avgCadence: roundedMean(rpms.filter((rpm) => rpm > 0)),
    maxCadence: highest(rpms),
    avgSpeedMs: durationS > 0 ? distanceM / durationS : 0,
    maxSpeedMs: highest(samples.map((sample) => sample.speedMs)),
    ascentM,
    bests: bestPowers(watts),
    zones: powerZoneTimes(watts, ftpW),
    hrZones: hrZoneTimes(pulses, maxHr),
    cadence: cadenceBins(rpms),
  };
}

/**
 * Returns by how many percent the power per heartbeat fell from the first half of the ride to the second. Null for less
 * than ten minutes with a pulse.
 */
export function hrDecoupling(watts: readonly number[], pulses: readonly (number | null)[]): number | null {
  const measured = [...watts.keys()].filter((i) => (pulses[i] ?? 0) > 0);
  if (measured.length < 600) return null;
  const middle = Math.floor(measured.length / 2);
  const wattsPerBeat = (from: number, to: number) => {
    let [allWatts, allBeats] = [0, 0];
    for (let i = from; i < to; i++) {
      allWatts += watts[measured[i]];
      allBeats += pulses[measured[i]]!;
    }
    return allWatts / allBeats;
  };
  const first = wattsPerBeat(0, middle);
  return first > 0 ? ((first - wattsPerBeat(middle, measured.length)) / first) * 100 : null;
}

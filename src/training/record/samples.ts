import { lerp } from "../../core/easing";
import { roundTo } from "../../core/numbers";
import type { RideHead, RideRecord, RideSample } from "../records";

/** What the devices and the road say at one moment, before rounding. */
export type Reading = Omit<RideSample, "s">;

/** Interpolates between two readings. Grade and gear aren't blended: they are those of the newer one. */
export function interpolateSample(a: Reading, b: Reading, fraction: number): Reading {
  const blend = (from: number, to: number) => lerp(from, to, fraction);
  const { xM, zM, ...rest } = b;
  const place =
    xM === undefined || zM === undefined
      ? {}
      : a.xM === undefined || a.zM === undefined
        ? { xM, zM }
        : { xM: blend(a.xM, xM), zM: blend(a.zM, zM) };
  return {
    ...place,
    ...rest,
    powerW: blend(a.powerW, b.powerW),
    cadenceRpm: blend(a.cadenceRpm, b.cadenceRpm),
    heartRateBpm:
      a.heartRateBpm === null || b.heartRateBpm === null ? b.heartRateBpm : blend(a.heartRateBpm, b.heartRateBpm),
    speedMs: blend(a.speedMs, b.speedMs),
    distanceM: blend(a.distanceM, b.distanceM),
    altM: blend(a.altM, b.altM),
  };
}

export function roundSample({ xM, zM, ...reading }: Reading, s: number): RideSample {
  return {
    ...(xM !== undefined && zM !== undefined && { xM: roundTo(xM, 0.1), zM: roundTo(zM, 0.1) }),
    s,
    ...reading,
    powerW: roundTo(reading.powerW),
    cadenceRpm: roundTo(reading.cadenceRpm),
    heartRateBpm: reading.heartRateBpm === null ? null : roundTo(reading.heartRateBpm),
    speedMs: roundTo(reading.speedMs, 0.01),
    distanceM: roundTo(reading.distanceM, 0.1),
    gradePct: roundTo(reading.gradePct, 0.1),
    altM: roundTo(reading.altM, 0.1),
  };
}

export function summarizeRide(ride: RideHead, samples: readonly RideSample[]): RideRecord {
  let [workJ, maxPowerW, beats, withPulse, ascentM] = [0, 0, 0, 0, 0];
  samples.forEach(({ powerW, heartRateBpm, altM }, i) => {
    workJ += powerW;
    maxPowerW = Math.max(maxPowerW, powerW);
    if (heartRateBpm !== null && heartRateBpm > 0) {
      beats += heartRateBpm;
      withPulse++;
    }
    if (i > 0) ascentM += Math.max(0, altM - samples[i - 1].altM);
  });
  return {
    ...ride,
    samples,
    durationS: samples.length,
    distanceM: samples.at(-1)?.distanceM ?? 0,
    avgPowerW: roundTo(workJ / Math.max(1, samples.length)),
    maxPowerW,
    avgHr: withPulse > 0 ? roundTo(beats / withPulse) : null,
    ascentM: roundTo(ascentM),
    kcal: roundTo(workJ / 1000),
  };
}

/**
 * Works out distance and height anew from a ride's speeds and grades. For old rides that lost distance whenever the
 * picture stood still.
 */
export function withRiddenDistance(ride: RideHead, samples: readonly RideSample[]): RideRecord {
  let [distanceM, altM] = [0, 0];
  const sound = samples.map((sample) => {
    distanceM += sample.speedMs;
    altM += (sample.speedMs * sample.gradePct) / 100;
    return roundSample({ ...sample, distanceM, altM }, sample.s);
  });
  return summarizeRide(ride, sound);
}

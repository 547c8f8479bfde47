import { clamp, roundTo } from "../../core/numbers";
import { normalizedPower, trainingStress } from "../analysis/power";
import type { RideRecord } from "../records";
import { FitEncoder, type FitValue } from "./fitEncoder";
import {
  activity,
  deviceInfo,
  fileId,
  lap,
  recordHere,
  recordNowhere,
  session,
  timerEvent,
  type FitMessage,
} from "./fitMessages";
import { ridePositions, toSemicircles } from "./ridePositions";
import { filePulse, rideTrack } from "./rideTrack";

export const fitMimeType = "application/vnd.ant.fit";

/** 1989-12-31 in Unix seconds: where the protocol's time begins. */
export const fitEpochS = 631_065_600;
export const fitTime = (timeMs: number): number => Math.floor(timeMs / 1000) - fitEpochS;

// Values from the protocol's profile.
const program = { manufacturer: 255, product: 1, productName: "Tarnwell" };
const cycling = 2;
const indoorCycling = 6;
const virtualActivity = 58;
const startTimer = 0;
const stopAll = 4;
const stop = 1;

export interface FitOptions {
  /** Without an FTP, the file has no values of training stress. */
  ftpW?: number;
  /** Version of the program that recorded the ride. */
  version?: number;
  /** What is added to UTC to get the rider's clock. */
  utcOffsetS?: number;
  /** Whether the ride led through a virtual world. */
  virtual?: boolean;
}

/** Writes one ride as a FIT file, which other training programs read. */
export function writeFitActivity(ride: RideRecord, options: FitOptions = {}): Uint8Array<ArrayBuffer> {
  const { samples, startedAt, kind } = ride;
  const {
    ftpW = 0,
    version = 1,
    virtual = kind === "world" || kind === "game",
    utcOffsetS = -60 * new Date(startedAt).getTimezoneOffset(),
  } = options;
  const startS = fitTime(startedAt);
  const track = rideTrack(ride);
  const elapsedS = (track.secondsS.at(-1) ?? -1) + 1;
  const endS = startS + elapsedS;

  const file = new FitEncoder();
  const write = <Name extends string>({ def, list }: FitMessage<Name>, values: Record<Name, FitValue>) =>
    file.write(def, list(values));
  const writeOnce = <Name extends string>(message: FitMessage<Name>, values: Record<Name, FitValue>) => {
    file.define(message.def);
    write(message, values);
  };
  const timer = (timestamp: number, eventType: number) =>
    write(timerEvent, { timestamp, event: 0, eventType, eventGroup: 0 });

  writeOnce(fileId, { ...program, type: 4, serialNumber: startS >>> 0 || 1, timeCreated: startS });
  writeOnce(deviceInfo, { ...program, timestamp: startS, deviceIndex: 0, softwareVersion: version * 100 });
  file.define(timerEvent.def);
  timer(startS, startTimer);

  const positions = ridePositions(ride);
  const record = positions ? recordHere : recordNowhere;
  file.define(record.def);
  samples.forEach(({ speedMs, powerW, cadenceRpm, heartRateBpm, altM }, i) => {
    const timestamp = startS + track.secondsS[i];
    if (i > 0 && track.secondsS[i] > track.secondsS[i - 1] + 1) {
      timer(startS + track.secondsS[i - 1] + 1, stopAll);
      timer(timestamp, startTimer);
    }
    const place = positions?.[i];
    write(record, {
      timestamp,
      distance: track.distancesM[i] * 100,
      speed: Math.max(0, speedMs) * 1000,
      power: clamp(powerW, 0, 65_534),
      cadence: cadenceRpm >= 0 && cadenceRpm < 255 ? cadenceRpm : null,
      heartRate: filePulse(heartRateBpm),
      altitude: (altM + 500) * 5,
      positionLat: place && toSemicircles(place.lat),
      positionLong: place && toSemicircles(place.lon),
    });
  });
  timer(endS, stopAll);

  const whole = {
    timestamp: endS,
    messageIndex: 0,
    eventType: stop,
    startTime: startS,
    sport: cycling,
    subSport: virtual ? virtualActivity : indoorCycling,
    totalElapsedTime: elapsedS * 1000,
    totalTimerTime: samples.length * 1000,
    totalDistance: track.distanceM * 100,
    totalCalories: roundTo(track.workJ / 1000),
    avgSpeed: track.avgSpeedMs * 1000,
    maxSpeed: track.maxSpeedMs * 1000,
    avgHeartRate: track.avgHr,
    maxHeartRate: track.maxHr,
    avgCadence: track.avgCadence,
    maxCadence: track.maxCadence,
    avgPower: track.avgPowerW,
    maxPower: track.maxPowerW,
    totalAscent: ride.ascentM,
  };
  const np = normalizedPower(track.watts);
  const withFtp = (value: number) => (ftpW > 0 ? value : null);
  writeOnce(lap, { ...whole, event: 9, lapTrigger: 7 });
  writeOnce(session, {
    ...whole,
    event: 8,
    firstLapIndex: 0,
    numLaps: 1,
    normalizedPower: np,
    trainingStressScore: withFtp(trainingStress(samples.length, np, ftpW) * 10),
    intensityFactor: withFtp((np / ftpW) * 1000),
    thresholdPower: withFtp(ftpW),
  });
  writeOnce(activity, {
    timestamp: endS,
    totalTimerTime: samples.length * 1000,
    numSessions: 1,
    type: 0,
    event: 26,
    eventType: stop,
    localTimestamp: endS + utcOffsetS,
  });
  return file.finish();
}

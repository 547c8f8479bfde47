import { Decoder, Stream } from "@garmin/fitsdk";
import FitParser from "fit-file-parser";
import { expect, it } from "vitest";
import { summarizeRide } from "../record/samples";
import type { RideRecord, RideSample } from "../records";
import { writeFitActivity } from "./fitActivity";
import { fitCrc } from "./fitEncoder";
import { toSemicircles } from "./ridePositions";

const startedAt = Date.UTC(2024, 5, 1, 10, 0, 0, 750);

function rideOf(
  seconds: number,
  more: Partial<RideRecord> = {},
  sample: (s: number) => Partial<RideSample> = () => ({}),
): RideRecord {
  const samples = Array.from({ length: seconds }, (_, s): RideSample => ({
    s,
    powerW: 200,
    cadenceRpm: 90,
    heartRateBpm: 140,
    speedMs: 8.33,
    distanceM: (s + 1) * 8,
    gradePct: 1,
    altM: s / 10,
    gear: 9,
    ...sample(s),
  }));
  return { ...summarizeRide({ id: "1", kind: "free", title: "", startedAt, ftpW: 250 }, samples), ...more };
}

function decoded(file: Uint8Array) {
  const decoder = new Decoder(Stream.fromByteArray([...file]));
  expect(decoder.checkIntegrity()).toBe(true);
  const { messages, errors } = decoder.read();
  expect(errors).toEqual([]);
  return messages as Record<string, Record<string, unknown>[]>;
}

it("sums with the protocol's checksum", () => {
  expect(fitCrc(new TextEncoder().encode("123456789"), 0, 9)).toBe(0xbb3d);
});

it.each([
  { seconds: 0, more: {}, size: 480 },
  { seconds: 100, more: {}, size: 2180 },
  { seconds: 100, more: { kind: "world", routeId: "domrunde-s2-x3" }, size: 2986 },
] as const)("is $size bytes long with $seconds s, $more", ({ seconds, more, size }) => {
  const file = writeFitActivity(rideOf(seconds, more, () => ({ xM: 0, zM: 0 })));
  expect([file.length, fitCrc(file, 0, file.length)]).toEqual([size, 0]);
  decoded(file);
});

it("is read alike by two other programs", async () => {
  const ride = rideOf(1200, { kind: "world", routeId: "domrunde", ascentM: 120 }, () => ({ xM: 0, zM: 0 }));
  const file = writeFitActivity(ride, { ftpW: 250, utcOffsetS: 7200, version: 1.2 });
  const {
    sessionMesgs: [session],
    lapMesgs,
    recordMesgs,
    eventMesgs,
    activityMesgs: [activity],
    fileIdMesgs: [id],
    deviceInfoMesgs: [device],
  } = decoded(file);
  expect(session).toMatchObject({
    startTime: new Date(Date.UTC(2024, 5, 1, 10)),
    sport: "cycling",
    subSport: "virtualActivity",
    totalElapsedTime: 1200,
    totalTimerTime: 1200,
    totalDistance: 9600,
    totalCalories: 240,
    avgSpeed: 8,
    maxSpeed: 8.33,
    avgHeartRate: 140,
    avgCadence: 90,
    avgPower: 200,
    totalAscent: 120,
    numLaps: 1,
    normalizedPower: 200,
    trainingStressScore: 21.3,
    intensityFactor: 0.8,
    thresholdPower: 250,
  });
  expect(lapMesgs).toHaveLength(1);
  expect(eventMesgs.map(({ eventType }) => eventType)).toEqual(["start", "stopAll"]);
  expect(id).toMatchObject({ type: "activity", manufacturer: "development", productName: "Tarnwell" });
  expect(device).toMatchObject({ softwareVersion: 1.2 });
  expect(Number(activity.localTimestamp) - (activity.timestamp as Date).getTime() / 1000 + 631_065_600).toBe(7200);
  expect(recordMesgs).toHaveLength(1200);
  expect(recordMesgs[10]).toMatchObject({
    distance: 88,
    speed: 8.33,
    power: 200,
    cadence: 90,
    heartRate: 140,
    altitude: 1,
    positionLat: -381774871,
    positionLong: -274400688,
  });

  const parsed = await new FitParser({ force: false, lengthUnit: "m", speedUnit: "m/s" }).parseAsync(file.buffer);
  expect(parsed.records).toHaveLength(1200);
  expect(parsed.records?.[10]).toMatchObject({ power: 200, heart_rate: 140, distance: 88, altitude: 1 });
  expect(parsed.records?.[10].position_lat).toBeCloseTo(-32, 6);
});

it("says 'not known' instead of something wrong", () => {
  const odd: Partial<RideSample>[] = [
    { heartRateBpm: null, cadenceRpm: 0, powerW: 70_000, altM: -501 },
    { heartRateBpm: 255, cadenceRpm: 300, powerW: NaN, speedMs: -1 },
    { altM: NaN, speedMs: NaN, distanceM: 1 },
  ];
  const {
    recordMesgs,
    sessionMesgs: [session],
  } = decoded(writeFitActivity(rideOf(3, {}, (s) => odd[s])));
  expect(recordMesgs[0]).toMatchObject({ cadence: 0, power: 65_534, altitude: -500 });
  expect(recordMesgs[1]).toMatchObject({ speed: 0, distance: 16 });
  expect(recordMesgs[2]).toMatchObject({ distance: 16 });
  const known = recordMesgs.map((record) =>
    ["heartRate", "cadence", "power", "speed", "altitude"].filter((name) => name in record),
  );
  expect(known).toEqual([
    ["cadence", "power", "speed", "altitude"],
    ["speed", "altitude"],
    ["heartRate", "cadence", "power"],
  ]);
  expect(session).toMatchObject({ subSport: "indoorCycling", maxPower: 65_534, normalizedPower: 21_911 });
  expect(["trainingStressScore", "intensityFactor", "thresholdPower"].filter((name) => name in session)).toEqual([]);
});

it("stops the timer where seconds are missing", () => {
  const {
    eventMesgs,
    sessionMesgs: [session],
  } = decoded(writeFitActivity(rideOf(12, {}, (s) => ({ s: s < 11 ? s : 15 }))));
  const start = Date.UTC(2024, 5, 1, 10);
  expect(
    eventMesgs.map(({ timestamp, eventType }) => [eventType, ((timestamp as Date).getTime() - start) / 1000]),
  ).toEqual([
    ["start", 0],
    ["stopAll", 11],
    ["start", 15],
    ["stopAll", 16],
  ]);
  expect(session).toMatchObject({ totalElapsedTime: 16, totalTimerTime: 12 });
});

it("adds the clock's distance from UTC, summer time included", () => {
  const zone = process.env.TZ;
  try {
    process.env.TZ = "Europe/Berlin";
    const {
      activityMesgs: [{ localTimestamp }],
    } = decoded(writeFitActivity(rideOf(0)));
    expect(Number(localTimestamp) + 631_065_600).toBe(Date.UTC(2024, 5, 1, 12) / 1000);
  } finally {
    if (zone === undefined) delete process.env.TZ;
    else process.env.TZ = zone;
  }
});

it("writes degrees as shares of the circle", () => {
  expect([toSemicircles(-32), toSemicircles(-23)]).toEqual([-381774871, -274400688]);
});

import { Decoder, Stream } from "@garmin/fitsdk";
import { expect, it } from "vitest";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { routeEntryById } from "../../world/routes/catalog";
import { analyzeRide } from "../analysis/rideAnalysis";
import { summarizeRide } from "../record/samples";
import type { RideSample } from "../records";
import { writeFitActivity } from "./fitActivity";
import { writeTcx } from "./tcx";

const speedMs = 8.5;
const startedAt = Date.UTC(2026, 4, 1, 9);
const def = routeEntryById("domrunde")!;
const { route } = buildWorldLayout(def);
const seconds = Math.floor(route.length / speedMs);

/** One lap at 240 W and a pulse of 150, but for half a minute at 610 W and 181. */
const isSprint = (s: number) => s >= 600 && s < 630;
const samples = Array.from({ length: seconds }, (_, s): RideSample => {
  const distanceM = (s + 1) * speedMs;
  const { x, z } = route.pointAt(distanceM);
  const [powerW, heartRateBpm, cadenceRpm] = isSprint(s) ? [610, 181, 112] : [240, 150, 88];
  return { s, xM: x, zM: z, powerW, heartRateBpm, cadenceRpm, speedMs, distanceM, gradePct: 0, altM: 0, gear: 11 };
});
const ride = summarizeRide(
  { id: String(startedAt), kind: "world", title: def.name(), routeId: def.id, startedAt, ftpW: 250 },
  samples,
);
const known = {
  timeS: seconds,
  distanceM: seconds * speedMs,
  maxW: 610,
  maxHr: 181,
  maxRpm: 112,
  kj: Math.round((240 * (seconds - 30) + 610 * 30) / 1000),
};

interface Place {
  lat: number;
  lon: number;
}

/** Length of a track along the globe's surface. */
function lengthM(places: readonly Place[]): number {
  const rad = Math.PI / 180;
  return places.slice(1).reduce((sum, b, i) => {
    const a = places[i];
    const half =
      Math.sin(((b.lat - a.lat) * rad) / 2) ** 2 +
      Math.cos(a.lat * rad) * Math.cos(b.lat * rad) * Math.sin(((b.lon - a.lon) * rad) / 2) ** 2;
    return sum + 2 * 6_371_009 * Math.asin(Math.sqrt(half));
  }, 0);
}

const readers = {
  analysis() {
    const { durationS, distanceM, maxPowerW, maxHr, maxCadence, workKj } = analyzeRide(ride, 250);
    return { timeS: durationS, distanceM, maxW: maxPowerW, maxHr, maxRpm: maxCadence, kj: Math.round(workKj) };
  },
  history: () => ({ ...known, timeS: ride.durationS, distanceM: ride.distanceM, maxW: ride.maxPowerW, kj: ride.kcal }),
  FIT() {
    const {
      messages: { sessionMesgs: [session] = [], recordMesgs = [] },
    } = new Decoder(Stream.fromByteArray([...writeFitActivity(ride)])).read();
    const places = recordMesgs.map(({ positionLat, positionLong }) => ({
      lat: (positionLat! * 180) / 2 ** 31,
      lon: (positionLong! * 180) / 2 ** 31,
    }));
    return {
      timeS: session.totalTimerTime,
      distanceM: session.totalDistance,
      maxW: session.maxPower,
      maxHr: session.maxHeartRate,
      maxRpm: session.maxCadence,
      kj: session.totalCalories,
      places,
    };
  },
  TCX() {
    const page = new DOMParser().parseFromString(writeTcx(ride), "text/xml");
    const numbers = (name: string) =>
      Array.from(page.getElementsByTagNameNS("*", name), ({ textContent }) => Number(textContent));
    const lon = numbers("LongitudeDegrees");
    return {
      timeS: numbers("TotalTimeSeconds")[0],
      distanceM: numbers("DistanceMeters")[0],
      maxW: numbers("MaxWatts")[0],
      maxHr: numbers("MaximumHeartRateBpm")[0],
      maxRpm: Math.max(...numbers("Cadence")),
      kj: numbers("Calories")[0],
      places: numbers("LatitudeDegrees").map((lat, i) => ({ lat, lon: lon[i] })),
    };
  },
};

it.each(Object.entries(readers))("%s tells the ride that was ridden", (_, read) => {
  const { places, distanceM, ...told }: ReturnType<typeof read> & { places?: Place[] } = read();
  const { distanceM: riddenM, ...ridden } = known;
  expect(told).toEqual(ridden);
  expect(distanceM).toBeCloseTo(riddenM, 0);
  if (places) expect(lengthM(places) / riddenM).toBeCloseTo(1, 2);
});

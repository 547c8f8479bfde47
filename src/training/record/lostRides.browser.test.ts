import { afterEach, expect, it, vi } from "vitest";
import { awardLostRide } from "../progress/awardSavedRides";
import type { SegmentResult } from "../progress/progressRecord";
import { ProgressStore } from "../progress/progressStore";
import type { RideHead } from "../records";
import { saveLostRides } from "./lostRides";
import { deleteSavedRide, listSavedRides, loadSavedRide, rideSaved, saveRide } from "./rideHistory";
import { dropSlices, lockName, runningRides, type RideSlice } from "./runningRides";
import { summarizeRide } from "./samples";

const { hold, keep } = runningRides!;
const sample = { powerW: 200, cadenceRpm: 90, heartRateBpm: 140, speedMs: 8, gradePct: 0, altM: 0, gear: 9 };
const samplesOf = (seconds: number, fromS = 0) =>
  Array.from({ length: seconds }, (_, i) => ({ ...sample, s: fromS + i, distanceM: (fromS + i + 1) * 8 }));
const head = (id: string): RideHead => ({
  id,
  kind: "world",
  title: "Runde",
  routeId: "runde",
  startedAt: Number(id),
  ftpW: 250,
});
const slice = (id: string, seconds: number, more: Partial<RideSlice> = {}): RideSlice => ({
  ride: head(id),
  fromS: 0,
  samples: samplesOf(seconds, more.fromS),
  ...more,
});

const ids = ["101", "102", "103", "104", "105"];
afterEach(async () => {
  vi.restoreAllMocks();
  for (const id of ids) await Promise.all([deleteSavedRide(id), dropSlices(id)]);
});
const stored = async () =>
  (await listSavedRides()).filter(({ id }) => ids.includes(id)).map(({ id, durationS }) => [id, durationS]);

it("puts a lost ride together, on the course that it was on last, with the points for its marks", async () => {
  const store = new ProgressStore({ load: () => null, save() {} });
  const kom: SegmentResult = { key: "see/kom", kind: "kom", timeS: 90, prevS: null, best: true, place: 1, of: 1 };
  const marks = { courseId: "see", marks: 2, jerseys: [] };
  // Keys are sorted as texts: the slice from 10,000 s has to come after that from 9,000 s.
  await keep(slice("101", 1000, { fromS: 9000, marks: { ...marks, segs: [kom] } }));
  await keep(slice("101", 9000, { marks: { ...marks, segs: [kom] } }));
  await keep(
    slice("101", 10, {
      fromS: 10_000,
      ride: { ...head("101"), routeId: "runde-kurz" },
      marks: { ...marks, segs: [{ ...kom, timeS: 80, prevS: 90 }] },
    }),
  );
  expect(await saveLostRides((ride, ridden) => awardLostRide(ride, ridden, store))).toBe(1);
  const ride = await loadSavedRide("101");
  expect(ride).toMatchObject({
    routeId: "runde-kurz",
    title: "Runde",
    durationS: 10_010,
    distanceM: 80_080,
    avgPowerW: 200,
  });
  expect(ride?.samples.every(({ s }, i) => s === i)).toBe(true);
  expect(store.ride("101")).toMatchObject({
    courseId: "see",
    marks: 2,
    pts: 800 + 3 * 20 + 30,
    segs: [{}, {}, { timeS: 80 }],
  });
  expect(await saveLostRides(() => {})).toBe(0);
});

it("leaves alone what is still ridden, too short or stored already, and isn't held up by what can't be read", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const letGo = hold("102");
  await keep({ ...slice("101", 90), samples: undefined } as unknown as RideSlice);
  await keep(slice("102", 90));
  await keep(slice("103", 59));
  await saveRide(summarizeRide(head("104"), samplesOf(200)));
  await keep(slice("104", 90));
  await keep(slice("105", 60));
  expect([
    await saveLostRides(
      () => {},
      async () => {},
    ),
    await stored(),
  ]).toEqual([
    1,
    [
      ["105", 60],
      ["104", 200],
    ],
  ]);
  // The lock of a tab that was just closed is free a moment later.
  const close = async () => {
    letGo();
    await navigator.locks.request(lockName("102"), () => {});
  };
  expect([await saveLostRides(() => {}, close), await stored()]).toEqual([
    1,
    [
      ["105", 60],
      ["104", 200],
      ["102", 90],
    ],
  ]);
});

it("tells of a ride whose page was closed while the disk still wrote it, once, and of none that was deleted", async () => {
  const told: unknown[] = [];
  const stop = rideSaved.on(({ id, durationS }) => told.push([id, durationS]));
  for (const id of ["101", "102"]) {
    await saveRide(summarizeRide(head(id), samplesOf(75)));
    await keep(slice(id, 20));
  }
  await deleteSavedRide("102");
  told.length = 0;
  expect([await saveLostRides(() => {}), await saveLostRides(() => {}), told, await stored()]).toEqual([
    0,
    0,
    [["101", 75]],
    [["101", 75]],
  ]);
  stop();
});

import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { sleep } from "../../core/sleep";
import { TrainerHub } from "../../core/trainerHub";
import type { SegmentResult } from "../progress/progressRecord";
import { RecordedRide } from "./recordedRide";
import { RideRecorder } from "./rideRecorder";
import type { RideSlice } from "./runningRides";

let hub: TrainerHub;
let recorder: RideRecorder;
let slices: Map<string, RideSlice>;
let held: Set<string>;
/** Whether the disk has room for a few seconds of a ride, and for a whole one. */
let room: { slice: boolean; ride: boolean };
/** How long the disk takes to write a few seconds of a ride. */
let writeMs: number;

beforeEach(() => {
  vi.useFakeTimers();
  hub = new TrainerHub({ saveSettings() {}, onNextFrame() {} });
  hub.setTrainer(new FakeTrainer());
  hub.start();
  slices = new Map();
  held = new Set();
  room = { slice: true, ride: true };
  writeMs = 0;
  recorder = new RideRecorder({
    hub,
    steadyMs: () => performance.now(),
    wallMs: () => Date.now(),
    async save() {
      if (room.ride) slices.clear();
      return room.ride;
    },
    running: {
      hold(id) {
        held.add(id);
        return () => {
          held.delete(id);
        };
      },
      async keep(slice) {
        if (!room.slice) throw new Error("The disk is full");
        if (writeMs > 0) await sleep(writeMs);
        slices.set(String(slice.fromS), structuredClone(slice));
      },
      drop: async () => slices.clear(),
    },
  });
});
afterEach(() => {
  hub.stop();
  vi.useRealTimers();
});

const open = () => new RecordedRide({ kind: "world", title: "Runde", routeId: "runde" }, { recorder, setTarget() {} });
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const keptSeconds = () => [...slices.values()].flatMap(({ samples }) => samples.map(({ s }) => s));
const upTo = (seconds: number) => Array.from({ length: seconds }, (_, s) => s);

it("writes ten new seconds at a time, with the course as it is by then and the marks ridden since", async () => {
  const results: SegmentResult[] = [];
  const ride = open();
  recorder.marksSource = () => ({ courseId: "see", marks: 2, segs: results, jerseys: [] });
  ride.ride();
  const result: SegmentResult = { key: "see/kom", kind: "kom", timeS: 9, prevS: null, best: true, place: 1, of: 1 };
  for (const timeS of [9, 8]) {
    await pass(10);
    results.push({ ...result, timeS });
  }
  recorder.routeId = "runde-kurz";
  await pass(19);
  ride.pause();
  await pass(60);
  expect(
    [...slices.values()].map(({ ride: { routeId }, samples, marks }) => [
      routeId,
      samples.length,
      marks?.segs?.map(({ timeS }) => timeS),
    ]),
  ).toEqual([
    ["runde", 10, []],
    ["runde", 10, [9]],
    ["runde-kurz", 10, [8]],
  ]);
  ride.dispose();
});

it.each<{ ride: string; seconds: number; end: "end" | "drop" | "dispose"; left?: typeof room; keptS: number }>([
  { ride: "that was stored", seconds: 75, end: "end", keptS: 0 },
  { ride: "that was thrown away", seconds: 75, end: "drop", keptS: 0 },
  { ride: "that was too short", seconds: 59, end: "end", keptS: 0 },
  { ride: "whose screen went away", seconds: 75, end: "dispose", keptS: 0 },
  { ride: "that found no room on the disk", seconds: 75, end: "end", left: { slice: false, ride: false }, keptS: 70 },
  {
    ride: "that found room for its last seconds only",
    seconds: 75,
    end: "end",
    left: { slice: true, ride: false },
    keptS: 75,
  },
])("has $keptS s left of a ride $ride, and lets go of it", async ({ seconds, end, left, keptS }) => {
  const ride = open();
  ride.ride();
  await pass(seconds);
  expect([held.size, keptSeconds().length]).toEqual([1, Math.floor(seconds / 10) * 10]);
  room = left ?? room;
  vi.spyOn(console, "warn").mockImplementation(() => {});
  ride[end]();
  // Another ride begins at once.
  const next = open();
  next.ride();
  await pass(1);
  expect([held.size, keptSeconds()]).toEqual([1, upTo(keptS)]);
  next.drop();
  await pass(1);
  expect([held.size, vi.getTimerCount()]).toEqual([0, 1]);
});

it("catches up when the disk has room again", async () => {
  const ride = open();
  ride.ride();
  await pass(20);
  room.slice = false;
  await pass(300);
  room.slice = true;
  await pass(10);
  const seconds = keptSeconds();
  expect(seconds).toEqual(upTo(seconds.length));
  expect(seconds.length).toBeGreaterThan(320);
  expect(Math.max(...[...slices.values()].map(({ samples }) => samples.length))).toBeLessThan(150);
  ride.drop();
});

it("writes all of it in a pause that begins while a slow disk is writing", async () => {
  writeMs = 60_000;
  const ride = open();
  ride.ride();
  await pass(65);
  ride.pause();
  await pass(300);
  expect(keptSeconds()).toEqual(upTo(65));
  ride.drop();
});

it("keeps all that is missing when the disk has room for it at the very end", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const ride = open();
  ride.ride();
  await pass(20);
  room.slice = false;
  await pass(300);
  room = { slice: true, ride: false };
  ride.end();
  await pass(0);
  expect(keptSeconds()).toEqual(upTo(320));
});

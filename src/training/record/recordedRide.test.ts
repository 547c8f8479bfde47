import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { TrainerHub } from "../../core/trainerHub";
import type { RideRecord } from "../records";
import { RecordedRide } from "./recordedRide";
import { RideRecorder } from "./rideRecorder";

let hub: TrainerHub;
let recorder: RideRecorder;
let saved: RideRecord[];

beforeEach(() => {
  vi.useFakeTimers();
  hub = new TrainerHub({ saveSettings() {}, onNextFrame() {} });
  hub.setTrainer(new FakeTrainer());
  hub.start();
  saved = [];
  recorder = new RideRecorder({
    hub,
    save: async (ride) => saved.push(ride) > 0,
    steadyMs: () => performance.now(),
    wallMs: () => Date.now(),
  });
});
afterEach(() => {
  hub.stop();
  vi.useRealTimers();
});

type Step = "ride" | "pause" | "end" | "drop" | "dispose" | "countDown" | number;

it.each<{ ride: string; steps: Step[]; savedS: number[] }>([
  { ride: "ridden to the end", steps: ["ride", 60, "end", "dispose"], savedS: [60] },
  { ride: "of less than a minute", steps: ["ride", 59, "end", "dispose"], savedS: [] },
  {
    ride: "paused twice, the second time while it counted down again",
    steps: ["ride", 40, "pause", 30, "countDown", 2, "pause", 30, "ride", 30, "end"],
    savedS: [70],
  },
  { ride: "paused before it began", steps: ["countDown", 2, "pause", 30, "ride", 60, "end"], savedS: [60] },
  { ride: "left in the middle", steps: ["ride", 70, "dispose"], savedS: [70] },
  { ride: "left in a pause", steps: ["ride", 70, "pause", 30, "dispose"], savedS: [70] },
  { ride: "left while it loads", steps: ["countDown", 2, "dispose"], savedS: [] },
  { ride: "thrown away", steps: ["ride", 70, "pause", "drop", "dispose"], savedS: [] },
  {
    ride: "that somebody wants to go on with afterwards",
    steps: ["ride", 60, "end", "ride", 60, "pause", "end", "dispose"],
    savedS: [60],
  },
])("a ride $ride is kept with $savedS s, and the legs are free whenever nobody rides", async ({ steps, savedS }) => {
  const { gradeSource } = recorder;
  const ride = new RecordedRide(
    { kind: "game", title: "Duell" },
    { recorder, setTarget: (target) => hub.setTarget(target) },
  );
  const climb = () => hub.setTarget({ kind: "ride", gradePct: 8 });
  for (const step of steps) {
    if (typeof step === "number") vi.advanceTimersByTime(step * 1000);
    else if (step === "countDown") climb();
    else {
      ride[step]();
      if (ride.state === "riding") climb();
      else expect([step, hub.target.kind]).toEqual([step, "free"]);
    }
  }
  expect(saved.map(({ durationS }) => durationS)).toEqual(savedS);
  expect([ride.state, recorder.active, await ride.stored]).toEqual(["over", false, savedS.length > 0]);
  ride.dispose();
  expect(recorder.gradeSource).toBe(gradeSource);
});

it("rides on a road of its own, which the next ride doesn't know any more", () => {
  const first = new RecordedRide({ kind: "world", title: "Runde", routeId: "runde" }, { recorder, setTarget() {} });
  recorder.gradeSource = () => 4;
  recorder.positionSource = () => ({ x: 1, z: 2 });
  recorder.riddenSource = () => ({ timeS: 2, distanceM: 10, speedMs: 5 });
  recorder.marksSource = () => ({ courseId: "runde", marks: 0, segs: [], jerseys: [] });
  first.ride();
  vi.advanceTimersByTime(2000);
  expect(first.end()).toMatchObject({
    kind: "world",
    title: "Runde",
    routeId: "runde",
    samples: [{ gradePct: 4, xM: 1 }, {}],
  });
  first.dispose();
  const second = new RecordedRide({ kind: "free", title: "" }, { recorder, setTarget() {} });
  second.ride();
  vi.advanceTimersByTime(1000);
  const [sample] = second.end()!.samples;
  expect([sample.gradePct, sample.xM, sample.distanceM, recorder.marksSource]).toEqual([0, undefined, 0, null]);
});

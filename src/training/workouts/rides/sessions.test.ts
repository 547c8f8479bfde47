import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { ControllerAction, RideTarget } from "../../../core/records";
import { rideEvents, type RideEvent } from "../../../core/rideEvents";
import { normaliseSettings } from "../../../core/settings";
import { sleep } from "../../../core/sleep";
import { TrainerHub } from "../../../core/trainerHub";
import { SimTrainer } from "../../../devices/sensors/simTrainer";
import { setLanguage } from "../../../i18n/translate";
import { FakeController } from "../../../../tests/tools/fakeDrivers";
import { meanOf } from "../../analysis/power";
import { findWorkout } from "../library";
import { ErgSession } from "./ergSession";
import { FreeSession } from "./freeSession";
import { Ftp20Session } from "./ftp20Session";
import { PulseSession } from "./pulseSession";
import { RampSession } from "./rampSession";
import type { TrainingSession } from "./trainingSession";
import { WorkoutSession } from "./workoutSession";

let hub: TrainerHub;
let trainer: SimTrainer;
let controller: FakeController;
let targets: RideTarget[];
let heard: RideEvent[];
let stopHearing: () => void;
let riddenS: number;

beforeEach(async () => {
  vi.useFakeTimers();
  setLanguage("de");
  hub = new TrainerHub({ saveSettings() {}, onNextFrame() {} });
  hub.applySettings({ ...normaliseSettings(), ftpW: 250 });
  hub.start();
  // When chance always gives 0.5, the simulator's figures have no noise.
  trainer = new SimTrainer(() => 0.5);
  hub.setTrainer(trainer);
  await trainer.connect();
  hub.addController((controller = new FakeController()));
  targets = [];
  const setTarget = hub.setTarget.bind(hub);
  hub.setTarget = (target) => {
    targets.push(target);
    setTarget(target);
  };
  heard = [];
  stopHearing = rideEvents.on((event) => {
    heard.push(event);
  });
  riddenS = 0;
});

afterEach(async () => {
  stopHearing();
  await trainer.disconnect();
  hub.stop();
  setLanguage("system");
  vi.useRealTimers();
});

/** Rides on with four ticks a second, as the screen does. Returns whether the ride has ended by itself. */
async function ride(session: TrainingSession, seconds: number, each?: () => void): Promise<boolean> {
  for (let i = 0; i < seconds * 4; i++) {
    await vi.advanceTimersByTimeAsync(250);
    riddenS += 0.25;
    if (session.tick(0.25, { power3sW: hub.live.powerW, recordedS: Math.floor(riddenS) })) return true;
    each?.();
  }
  return false;
}

const act = (session: TrainingSession, ...actions: ControllerAction[]) => actions.map((action) => session.act(action));

it("rides a short workout to its end, with the trainer following the plan", async () => {
  const session = new WorkoutSession(hub, findWorkout("kurz-und-gut")!, false, () => "full");
  const moments = new Set<string>();
  const counted: number[] = [];
  await ride(session, 330, () => {
    if (session.countdown !== null && counted.at(-1) !== session.countdown) counted.push(session.countdown);
  });
  expect([session.watts, session.interval, Math.abs(hub.live.powerW - 250) < 5]).toEqual([250, 1, true]);
  expect([...counted, session.countdown]).toEqual([3, 2, 1, null]);
  expect(
    await ride(session, 900, () => {
      if (session.moment) moments.add(`${session.moment.title} ${session.moment.sub.slice(0, 9)}`);
    }),
  ).toBe(true);
  expect([...moments]).toEqual([
    "Intervall geschafft! 1 von 3 ·",
    "Intervall geschafft! 2 von 3 ·",
    "Intervall geschafft! 3 von 3 ·",
  ]);
  expect(heard).toEqual([1, 2, 3].map(() => ({ kind: "interval", ok: true })));
  expect(controller.vibrations).toEqual([300, 500, 300, 500, 300, 500, 300, 300, 600]);
  // One target for each watt of a ramp, and one for each steady step.
  expect(targets.length).toBeLessThan(150);
  expect(session.trace.length).toBeGreaterThan(1100);
});

it("judges a sprint by what the trainer really holds", async () => {
  const session = new WorkoutSession(hub, findWorkout("funkenflug")!, false, () => "off");
  await ride(session, 600);
  await ride(session, 120 + 10);
  // Twice the FTP would be 500 W, but the rider's limit is 400.
  expect([session.player.seg.kind, session.watts]).toEqual(["sprint", 400]);
  await ride(session, 10);
  expect([heard.length, session.passed, controller.vibrations.at(-1)]).toEqual([2, 2, 300]);
});

it.each([
  { legs: "that do what a slow trainer says", answerMs: 1000, afterS: 8, cadenceRpm: 85, passed: 2 },
  { legs: "that want their load to grow slowly", answerMs: 0, afterS: 8, cadenceRpm: 85, wattRateWS: 30, passed: 2 },
  { legs: "that stop halfway", answerMs: 0, afterS: 8, cadenceRpm: 0, passed: 1 },
  { legs: "that stop 3 s before the end", answerMs: 0, afterS: 12, cadenceRpm: 0, passed: 1 },
])(
  "lets $passed of 2 intervals be won by legs $legs",
  async ({ answerMs, afterS, cadenceRpm, wattRateWS = 150, passed }) => {
    hub.applySettings({ ...hub.settings, limits: { ...hub.settings.limits, wattRateWS } });
    const session = new WorkoutSession(hub, findWorkout("funkenflug")!, false, () => "off");
    await ride(session, 720);
    const send = trainer.send.bind(trainer);
    trainer.send = async (command) => {
      const result = await send(command);
      await sleep(answerMs);
      return result;
    };
    await ride(session, afterS);
    trainer.cadenceRpm = cadenceRpm;
    await ride(session, 10);
    expect([heard.length, session.passed]).toEqual([2, passed]);
  },
);

it("lets a sprint be won on a trainer that reports the mean of five seconds", async () => {
  hub.applySettings({ ...hub.settings, limits: { ...hub.settings.limits, maxWatt: 600 } });
  const emit = trainer.onSample.emit.bind(trainer.onSample);
  const watts: number[] = [];
  trainer.onSample.emit = (sample) => {
    watts.push(sample.powerW!);
    emit({ ...sample, powerW: meanOf(watts.slice(-20)) });
  };
  const session = new WorkoutSession(hub, findWorkout("funkenflug")!, false, () => "off");
  await ride(session, 740);
  expect([heard.length, session.passed]).toEqual([2, 2]);
});

const breaks: { broken: string; stop: (session: TrainingSession) => void; goOn: () => void }[] = [
  {
    broken: "by a lost trainer",
    stop(session) {
      trainer.state = "reconnecting";
      trainer.onState.emit(trainer.state);
      session.wait!();
    },
    goOn() {
      trainer.state = "connected";
      trainer.onState.emit(trainer.state);
    },
  },
  {
    broken: "by a pause",
    stop() {
      hub.setTarget({ kind: "free" });
    },
    goOn() {},
  },
];

it.each(breaks)("lets a sprint be won that was broken $broken", async ({ stop, goOn }) => {
  const session = new WorkoutSession(hub, findWorkout("funkenflug")!, false, () => "off");
  await ride(session, 720 + 8);
  expect([session.player.seg.kind, session.passed]).toEqual(["sprint", 1]);
  stop(session);
  trainer.cadenceRpm = 0;
  // Long enough for the wheel to stop.
  await vi.advanceTimersByTimeAsync(300_000);
  expect(hub.live.trainerSpeedKmh).toBeLessThan(3);
  trainer.cadenceRpm = 85;
  goOn();
  await ride(session, 10);
  expect([heard.length, session.passed]).toEqual([2, 2]);
});

it.each(
  breaks.flatMap((one) => [
    { ...one, afterS: 20, cadenceRpm: 30 },
    { ...one, afterS: 48, cadenceRpm: 0 },
  ]),
)(
  "lets nobody win a minute that was broken $broken after $afterS s, and went on at $cadenceRpm rpm",
  async ({ stop, goOn, afterS, cadenceRpm }) => {
    const session = new WorkoutSession(hub, findWorkout("kurz-und-gut")!, false, () => "off");
    await ride(session, 300 + afterS);
    stop(session);
    trainer.cadenceRpm = 0;
    await vi.advanceTimersByTimeAsync(300_000);
    trainer.cadenceRpm = cadenceRpm;
    goOn();
    await ride(session, 45);
    expect(heard).toEqual([{ kind: "interval", ok: false }]);
  },
);

it("lets an interval be won in which the rider drank, though the trainer begins anew after that", async () => {
  const session = new WorkoutSession(hub, findWorkout("kurz-und-gut")!, false, () => "off");
  await ride(session, 300 + 30);
  trainer.cadenceRpm = 0;
  // A real wheel stops within seconds.
  await ride(session, 5, () => {
    trainer.onSample.emit({ t: Date.now(), powerW: 0, speedKmh: 0 });
  });
  expect(hub.live.lastCommand).toBe("ERG 40 W");
  trainer.cadenceRpm = 85;
  await ride(session, 30);
  expect(heard).toEqual([{ kind: "interval", ok: true }]);
});

it.each(breaks)(
  "lets the rider get going again in a ramp test that was broken $broken, and only then ends with the legs",
  async ({ stop, goOn }) => {
    const session = new RampSession(hub);
    await ride(session, 90);
    trainer.cadenceRpm = 0;
    await ride(session, 4);
    stop(session);
    await vi.advanceTimersByTimeAsync(10_000);
    goOn();
    expect(await ride(session, 15)).toBe(false);
    trainer.cadenceRpm = 85;
    await ride(session, 5);
    trainer.cadenceRpm = 40;
    expect([await ride(session, 10), session.test.reason]).toEqual([true, "cadence"]);
  },
);

it("doesn't take what a trainer said before it was lost for legs that have got going", async () => {
  const session = new RampSession(hub);
  await ride(session, 90);
  session.wait();
  const silence = vi.spyOn(trainer.onSample, "emit").mockImplementation(() => {});
  await ride(session, 1);
  silence.mockRestore();
  trainer.cadenceRpm = 0;
  expect(await ride(session, 15)).toBe(false);
});

it("lets the rider shift in sprints", async () => {
  const session = new WorkoutSession(hub, findWorkout("funkenflug")!, true, () => "full");
  session.player.posS = 719;
  session.player.index = 2;
  await ride(session, 5);
  expect([session.watts, hub.target]).toEqual([null, { kind: "ride", gradePct: 0 }]);
  trainer.riderPowerW = 230;
  await ride(session, 12);
  expect(hub.target.kind).toBe("erg");
  expect(heard).toHaveLength(1);
});

it("never counts what was skipped", async () => {
  const session = new WorkoutSession(hub, findWorkout("kurz-und-gut")!, false, () => "full");
  expect(session.skip()).toBe(false);
  await ride(session, 50);
  session.skip();
  await ride(session, 5);
  expect([heard, session.moment, controller.vibrations]).toEqual([[], null, [300, 300]]);
  for (let i = 0; i < 6; i++) expect(session.skip()).toBe(false);
  expect(session.skip()).toBe(true);
});

it("asks for fixed watts once, and stays within the rider's bounds", async () => {
  const session = new ErgSession(hub);
  expect(session.watts).toBe(165);
  await ride(session, 10);
  expect(targets).toEqual([{ kind: "erg", watts: 165 }]);
  act(session, "left", "left", "left", "left");
  expect(session.watts).toBe(65);
  act(session, "down", "left");
  expect(session.watts).toBe(50);
  for (let i = 0; i < 20; i++) session.act("right");
  await ride(session, 1);
  expect([session.watts, session.targets]).toEqual([400, [...Array<number>(10).fill(165), 400]]);
});

it("moves the grade by halves within the rider's bounds", async () => {
  const session = new FreeSession(hub);
  act(session, "up", "confirm");
  await ride(session, 1);
  expect(targets).toEqual([{ kind: "ride", gradePct: 0.5 }]);
  for (let i = 0; i < 40; i++) session.act("up");
  expect(session.gradePct).toBe(12);
});

it("settles at the watts that bring the pulse, and warns once when it is lost", async () => {
  const session = new PulseSession(hub, 139, 185);
  await ride(session, 60);
  const early = session.watts;
  await ride(session, 1100);
  expect(early).toBeLessThan(135);
  expect(session.watts).toBeGreaterThan(155);
  expect(session.watts).toBeLessThan(172);
  expect(session.controller.maxW).toBe(275);
  await trainer.disconnect();
  await ride(session, 30);
  expect([session.controller.state, session.watts, controller.vibrations]).toEqual(["noSignal", 125, [500]]);
  hub.applySettings({ ...hub.settings, limits: { ...hub.settings.limits, maxWatt: 200 } });
  expect(new PulseSession(hub, 139, 185).controller.maxW).toBe(200);
});

it("raises the ramp each minute, up to the rider's limit and not beyond", async () => {
  const session = new RampSession(hub);
  await ride(session, 185);
  expect([session.watts, session.nextW, controller.vibrations]).toEqual([160, 180, [200, 200, 200]]);
  session.test.elapsedS = 15 * 60;
  expect([session.watts, session.nextW]).toEqual([400, null]);
  trainer.cadenceRpm = 40;
  expect(await ride(session, 20)).toBe(true);
  expect([session.test.reason, session.test.ftpW]).toEqual(["cadence", expect.closeTo(120, -1)]);
  expect(act(new RampSession(hub), "up", "confirm")).toEqual([false, true]);
});

it("leads through the twenty minutes", async () => {
  const session = new Ftp20Session(hub);
  await ride(session, 5);
  expect([hub.target, act(session, "up", "confirm"), session.gradePct]).toEqual([
    { kind: "erg", watts: 125 },
    [false, false],
    0,
  ]);
  act(session, "up");
  await ride(session, 1);
  expect(hub.target).toEqual({ kind: "ride", gradePct: 0.5 });
  expect(await ride(session, 1200)).toBe(false);
  expect([hub.target, session.test.ftpW, session.test.phase]).toEqual([{ kind: "erg", watts: 115 }, 143, "cool"]);
  hub.applySettings({ ...hub.settings, limits: { ...hub.settings.limits, maxWatt: 100 } });
  expect(session.watts).toBe(100);
  expect(await ride(session, 301)).toBe(true);
  expect(controller.vibrations).toEqual([300, 600, 600]);
  expect(session.targets.slice(10, 1200).every((target) => target === null)).toBe(true);
});

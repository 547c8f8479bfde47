import { afterEach, beforeEach, expect, it, test, vi } from "vitest";
import { FakeController, FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { tinyGame } from "../../../tests/tools/tinyGame";
import type { RideTarget } from "../../core/records";
import { TrainerHub } from "../../core/trainerHub";
import { RecordedRide } from "../../training/record/recordedRide";
import { RideRecorder } from "../../training/record/rideRecorder";
import type { RideRecord } from "../../training/records";
import type { GameDefinition, GameInput, GameSession } from "../records";
import { PacedTarget, sameTarget } from "./pacedTarget";
import { StageRun } from "./stageRun";

let hub: TrainerHub;
let trainer: FakeTrainer;
let controller: FakeController;
let recorder: RideRecorder;
let saved: RideRecord[];
let heard: string[];
let isQuiet: boolean;
let isMusicOn: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  hub = new TrainerHub({ saveSettings() {}, onNextFrame() {} });
  hub.setTrainer((trainer = new FakeTrainer()));
  hub.addController((controller = new FakeController()));
  hub.start();
  hub.setGear(12);
  saved = [];
  heard = [];
  isQuiet = isMusicOn = true;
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

function open(def: GameDefinition = tinyGame): { run: StageRun; close: () => void } {
  const run = new StageRun(def, {
    hub,
    random: () => 0.5,
    record: (title, setTarget) => new RecordedRide({ kind: "game", title }, { recorder, setTarget }),
    holdMusic: (on) => {
      isMusicOn = !on;
    },
    sound: {
      setVolume() {},
      setLive: (on) => {
        isQuiet = !on;
      },
      silenceLoops() {},
      beep: (go) => {
        heard.push(go ? "go" : "tick");
      },
      arp: () => {
        heard.push("cheers");
      },
      pling: () => {
        heard.push("star");
      },
    },
  });
  return { run, close: run.open() };
}

/** Lets time pass in frames of 1/60 s, while the trainer reports four times a second. */
function pass(run: StageRun, seconds: number, powerW = 200): void {
  for (let i = 0; i < seconds * 60; i++) {
    if (i % 15 === 0) trainer.report({ powerW, cadenceRpm: 90, speedKmh: 30 });
    vi.advanceTimersByTime(1000 / 60);
    run.pass(1 / 60);
  }
}

it("counts down, plays to the end, cheers, and is quiet again", () => {
  let watts = 0;
  const { run } = open({
    ...tinyGame,
    create: (cfg) =>
      Object.assign(Object.create(tinyGame.create(cfg)) as GameSession, {
        wait: ({ powerW }: GameInput) => {
          watts = powerW;
        },
      }),
  });
  run.request();
  expect([run.howTo, run.phase]).toEqual(["first", "intro"]);
  run.closeHowTo(true);
  pass(run, 2.9);
  expect([run.phase, hub.target, watts, heard]).toEqual([
    "countdown",
    { kind: "ride", gradePct: 2 },
    200,
    ["tick", "tick", "tick"],
  ]);
  pass(run, 0.2);
  expect([run.phase, heard.at(-1), hub.gear, isMusicOn]).toEqual(["play", "go", 5, false]);
  pass(run, 32);
  expect(run.result).toMatchObject({ score: 3000, isRecord: true, delta: null, stars: 1 });
  expect([run.phase, heard.slice(-2), hub.target.kind, hub.gear, recorder.active, isMusicOn]).toEqual([
    "result",
    ["cheers", "star"],
    "free",
    12,
    false,
    true,
  ]);
  expect(isQuiet).toBe(false);
  vi.advanceTimersByTime(5000);
  expect(isQuiet).toBe(true);
});

it("takes presses for the game until its result shows, however late a slow phone has the card", () => {
  const { run } = open();
  run.start();
  pass(run, 35);
  expect([run.phase, run.isSettling]).toEqual(["result", false]);
  run.beginReveal();
  vi.advanceTimersByTime(1700);
  expect(run.isSettling).toBe(true);
  vi.advanceTimersByTime(200);
  expect(run.isSettling).toBe(false);
});

it.each<{ way: string; leave: (run: StageRun, close: () => void) => void }>([
  {
    way: "quitting in a pause",
    leave(run) {
      run.pause();
      run.quit();
    },
  },
  { way: "closing the screen in mid-game", leave: (_, close) => close() },
  {
    way: "closing it in a countdown",
    leave(run, close) {
      run.pause();
      run.resume();
      close();
    },
  },
  {
    way: "closing it in a pause",
    leave(run, close) {
      run.pause();
      close();
    },
  },
])("leaves nothing behind after $way", ({ leave }) => {
  const listeners = controller.listeners;
  const { run, close } = open();
  run.start();
  controller.press("a");
  // Only 80 W: with more, the game would end before the ride is long enough to be kept.
  pass(run, 68, 80);
  expect([run.phase, recorder.active, hub.gear]).toEqual(["play", true, 5]);
  leave(run, close);
  expect([
    hub.target.kind,
    hub.gear,
    recorder.active,
    isQuiet,
    isMusicOn,
    saved.map(({ kind, title }) => [kind, title]),
  ]).toEqual(["free", 12, false, true, true, [["game", "Torfahrt"]]]);
  close();
  expect(controller.listeners).toBe(listeners);
});

it("pauses without a step, waits two seconds to go on, and begins anew in between", () => {
  const { run } = open();
  run.start();
  pass(run, 10);
  run.pause();
  const { session } = run;
  const playedS = session!.time;
  pass(run, 5);
  expect([session!.time, hub.target.kind]).toEqual([playedS, "free"]);
  heard = [];
  run.resume();
  pass(run, 2.1);
  expect([run.phase, heard, hub.target.kind]).toEqual(["play", ["tick", "go"], "ride"]);
  run.pause();
  run.start();
  expect([run.phase, run.countdown, run.session === session, run.session!.time]).toEqual(["countdown", 3, false, 0]);
});

it("goes on with a trainer that reports nonsense, or is gone", () => {
  const { run } = open();
  run.start();
  pass(run, 4, NaN);
  pass(run, 4, 200);
  trainer.become("reconnecting");
  pass(run, 4, 200);
  expect([run.phase, Number.isFinite(run.session!.score), run.session!.time]).toEqual([
    "play",
    true,
    expect.closeTo(9, 0),
  ]);
});

it("tells the game how long after its last step a press came", () => {
  const ages: string[] = [];
  const { run } = open({
    ...tinyGame,
    ownCountdown: true,
    create: (cfg) =>
      Object.assign(Object.create(tinyGame.create(cfg)) as GameSession, {
        button: (_: string, __: boolean, aheadS: number) => ages.push(aheadS.toFixed(3)),
      }),
  });
  run.start();
  pass(run, 0.5);
  controller.press("a");
  vi.advanceTimersByTime(11);
  controller.press("a", false);
  run.pass(0.012);
  controller.press("a");
  // A key that was pressed 8 ms ago, while the page was busy.
  vi.advanceTimersByTime(20);
  run.pressKey("b", performance.now() - 8);
  expect(ages).toEqual(["0.000", "0.011", "0.004", "0.016"]);
});

it("gives each press to the game once, from controllers and keys alike", () => {
  const told: string[] = [];
  const spied: GameDefinition = {
    ...tinyGame,
    ownCountdown: true,
    create(cfg) {
      const session = tinyGame.create(cfg);
      return Object.assign(Object.create(session) as typeof session, {
        action: (name: string) => told.push(name),
        button: (id: string, down: boolean) => told.push(`${id} ${down}`),
      });
    },
  };
  const { run } = open(spied);
  run.start();
  expect(run.phase).toBe("play");
  const { gear } = hub;
  controller.press("a");
  controller.press("a", false);
  // `useStageControls` passes a controller's action on like this.
  run.act("confirm");
  run.pressKey("up");
  run.pressKey("up");
  run.hold("up", false);
  run.shift(1);
  hub.handleAction("gearDown");
  expect(told).toEqual(["a true", "a false", "confirm", "up true", "up", "up false", "gearUp", "gearDown"]);
  expect(hub.gear).toBe(gear);
});

it("gives the trainer the grade that a game shows, whatever gear the last ride ended in", async () => {
  hub.setGear(20);
  const { run, close } = open({
    ...tinyGame,
    ownCountdown: true,
    create: (cfg) => Object.assign(Object.create(tinyGame.create(cfg)) as GameSession, { drainEvents: () => [] }),
  });
  run.start();
  pass(run, 1);
  // The grade reaches the trainer in several steps, and each waits for its answer.
  await vi.advanceTimersByTimeAsync(5000);
  expect(trainer.sent.at(-1)).toEqual({ kind: "sim", gradePct: expect.closeTo(2, 0), cwKgM: 0, crr: 0.004 });
  close();
  expect(hub.gear).toBe(20);
});

it("shows the game's picture where its preview fails, and plays it all the same", () => {
  const complain = vi.spyOn(console, "error").mockImplementation(() => {});
  const { run } = open({
    ...tinyGame,
    preview() {
      throw new Error("no picture");
    },
  });
  expect([run.session, complain.mock.calls.length]).toEqual([null, 1]);
  run.start();
  expect(run.session).not.toBeNull();
});

test.each<[RideTarget | null, RideTarget, boolean]>([
  [null, { kind: "free" }, false],
  [{ kind: "ride", gradePct: 2 }, { kind: "ride", gradePct: 2.05, windMs: 0.2 }, true],
  [{ kind: "ride", gradePct: 2.2 }, { kind: "ride", gradePct: 2.3 }, false],
  [{ kind: "ride", gradePct: 2 }, { kind: "ride", gradePct: 2, windMs: -0.5 }, false],
  [{ kind: "erg", watts: 200 }, { kind: "erg", watts: 201 }, true],
  [{ kind: "ride", gradePct: 0 }, { kind: "free" }, false],
  [{ kind: "resistance", level: 3 }, { kind: "resistance", level: 3 }, false],
])("%j and %j feel the same: %s", (before, next, same) => {
  expect(sameTarget(before, next)).toBe(same);
});

it("tells the trainer what is new four times a second at most, and then the newest", () => {
  let nowMs = 0;
  const told: RideTarget[] = [];
  const target = new PacedTarget(
    (next) => told.push(next),
    () => nowMs,
  );
  for (; nowMs <= 500; nowMs += 50) target.offer({ kind: "ride", gradePct: nowMs / 100 });
  expect(told).toEqual([0, 2.5, 5].map((gradePct) => ({ kind: "ride", gradePct })));
});

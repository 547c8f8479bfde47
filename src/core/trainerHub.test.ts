import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeCadenceSensor, FakeController, FakeStrap, FakeTrainer } from "../../tests/tools/fakeDrivers";
import { deviceLogChanged } from "./deviceLog";
import { Emitter } from "./emitter";
import type { RideTarget, TrainerCommand } from "./records";
import { defaultSettings } from "./settings";
import { TrainerHub } from "./trainerHub";

const onVisibility = new Emitter();
let isHidden = false;
let hub: TrainerHub;
let trainer: FakeTrainer;

beforeEach(() => {
  vi.useFakeTimers();
  isHidden = false;
  hub = new TrainerHub({
    isHidden: () => isHidden,
    onVisibility: (handler) => onVisibility.on(handler),
    saveSettings: () => undefined,
  });
  hub.start();
  trainer = new FakeTrainer();
  hub.setTrainer(trainer);
});

afterEach(() => {
  hub.stop();
  vi.useRealTimers();
});

const free = { kind: "sim", gradePct: 0, cwKgM: 0, crr: 0.004 };
const size = (command: TrainerCommand) =>
  command.kind === "erg" ? command.watts : command.kind === "sim" ? command.gradePct : command.level;

function show(isShown: boolean): void {
  isHidden = !isShown;
  onVisibility.emit();
}

const standing = { powerW: 0, cadenceRpm: 0, speedKmh: 0 };

/** Pedals for this many ticks, and returns the watts, grades or levels that the trainer was sent meanwhile. */
async function ride(ticks: number, { powerW = 120, cadenceRpm = 85, speedKmh = 25 } = {}): Promise<number[]> {
  const before = trainer.sent.length;
  for (let i = 0; i < ticks; i++) {
    trainer.report({ powerW, cadenceRpm, speedKmh });
    await vi.advanceTimersByTimeAsync(250);
  }
  return trainer.sent.slice(before).map(size);
}

it("ramps watts from the rider's own power, then repeats them every 5 s", async () => {
  await ride(10, standing);
  await ride(4);
  hub.setTarget({ kind: "erg", watts: 250 });
  expect(await ride(5)).toEqual([158, 195, 233, 250]);
  expect(await ride(18)).toEqual([]);
  expect(await ride(2)).toEqual([250]);
  hub.setTarget({ kind: "erg", watts: 251 });
  expect(await ride(4)).toEqual([]);
});

it("holds watts also with a trainer that reports nothing, though the one before it did", async () => {
  await ride(10, standing);
  trainer = new FakeTrainer();
  hub.setTrainer(trainer);
  await vi.advanceTimersByTimeAsync(10_000);
  hub.setTarget({ kind: "erg", watts: 200 });
  await vi.advanceTimersByTimeAsync(16_000);
  expect(trainer.sent.map(size).at(-1)).toBe(200);
});

it("holds watts also with a trainer that reports nothing but power", async () => {
  await ride(10, standing);
  hub.setTarget({ kind: "erg", watts: 250 });
  expect((await ride(44, { ...standing, powerW: 120 })).at(-1)).toBe(250);
});

it("climbs by 1 % a tick, to the limit", async () => {
  hub.setTarget({ kind: "grade", pct: 15 });
  expect(await ride(14)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]);
});

it("doesn't catch up after a late answer: legs would feel it as a jolt", async () => {
  trainer.answer = { ok: true, ackMs: 900, text: "ok" };
  hub.setTarget({ kind: "grade", pct: 8 });
  expect(await ride(12)).toEqual([1, 2, 3]);
});

it.each<{ after: number; target: RideTarget; least: number; full: number }>([
  { after: 10, target: { kind: "grade", pct: 8 }, least: 1, full: 8 },
  { after: 10, target: { kind: "erg", watts: 250 }, least: 40, full: 250 },
  { after: 0, target: { kind: "erg", watts: 250 }, least: 40, full: 250 },
])("makes the start gentle after $after ticks of $target and a stop", async ({ after, target, least, full }) => {
  hub.setTarget(target);
  await ride(after);
  expect((await ride(20, standing)).at(-1)).toBe(least);
  const restart = await ride(41);
  expect(restart[0]).toBeLessThan(1.1 * least);
  expect(restart.at(-1)).toBeGreaterThan(0.98 * full);
});

it("starts gently when watts are to be held right after a stop, though the trainer still reports the mean of some seconds", async () => {
  await ride(8);
  await ride(10, { ...standing, powerW: 60 });
  hub.setTarget({ kind: "erg", watts: 250 });
  expect(Math.max(...(await ride(6, { ...standing, powerW: 40 })))).toBeLessThan(80);
});

it("raises watts only once the legs turn again after a short pause: the wheel still rolls", async () => {
  await ride(8);
  // Power isn't 0 yet, because the trainer reports the mean of some seconds.
  const rolling = { powerW: 3, cadenceRpm: 0, speedKmh: 18 };
  await ride(40, rolling);
  hub.setTarget({ kind: "erg", watts: 250 });
  expect(await ride(8, rolling)).toEqual([40]);
  expect((await ride(8)).at(-1)).toBe(250);
});

it("starts gently on a road where shifting changes watts", async () => {
  hub.applySettings({ ...defaultSettings, shiftMethod: "erg" });
  await ride(10, standing);
  await ride(4);
  hub.setTarget({ kind: "ride", gradePct: 6 });
  expect((await ride(6)).at(-1)).toBeLessThan(120);
  expect((await ride(40)).at(-1)).toBeGreaterThan(200);
});

it.each<{ target: RideTarget; back: number[] }>([
  { target: { kind: "erg", watts: 250 }, back: [158, 195, 233, 250] },
  { target: { kind: "grade", pct: 3 }, back: [1, 2, 3] },
])("frees the trainer at once while the page is hidden, and returns gently to $target", async ({ target, back }) => {
  hub.setTarget(target);
  await ride(8);
  const sent = trainer.sent.length;
  const logged: string[] = [];
  const stopLog = deviceLogChanged.on(({ source, text }) => {
    logged.push(`${source}: ${text}`);
  });
  show(false);
  expect(trainer.sent.slice(sent)).toEqual([free]);
  await ride(3);
  show(false);
  expect(trainer.sent.slice(sent)).toEqual([free]);
  stopLog();
  expect(logged).toEqual(["Sicherheit: Widerstand niedrig (hidden)"]);
  expect([hub.safeLow, hub.safeReason]).toEqual([true, "hidden"]);
  show(true);
  expect(await ride(4)).toEqual(back);
});

it("lets a late answer stand behind the safety command sent after it", async () => {
  trainer.answer = { ok: true, ackMs: 600, text: "ok" };
  hub.setTarget({ kind: "resistance", level: 50 });
  await ride(1);
  show(false);
  expect(await ride(12)).toEqual([]);
  show(true);
  expect(await ride(1)).toEqual([50]);
});

it("holds the resistance low while a controller reconnects, and lets go of its paddle", async () => {
  const controller = new FakeController();
  hub.addController(controller);
  controller.onSnapshot.emit({ side: "right", pressed: new Set(["paddleR"]), analogLR: 0.8, analogUD: 0 });
  hub.setTarget({ kind: "resistance", level: 50 });
  await ride(2);
  controller.become("reconnecting");
  expect([trainer.sent.at(-1), hub.safeReason, hub.snapshots.size]).toEqual([free, "controller", 0]);
  controller.become("connected");
  expect(await ride(1)).toEqual([50]);
  controller.become("error");
  expect(hub.safeLow).toBe(false);
});

it("tells a trainer that came back everything anew, from the bottom", async () => {
  hub.setTarget({ kind: "erg", watts: 100 });
  await ride(8);
  trainer.become("reconnecting");
  expect(await ride(8)).toEqual([]);
  expect([hub.safeLow, hub.safeReason]).toEqual([true, "trainer"]);
  trainer.become("connected");
  expect(hub.safeLow).toBe(false);
  expect(await ride(4)).toEqual([78, 100]);
  hub.setTarget({ kind: "grade", pct: -3 });
  await ride(8);
  trainer.become("connected");
  expect(await ride(1)).toEqual([-3]);
});

it("waits for a lost trainer until another takes its place, and names the loss that holds up the ride", () => {
  const controller = new FakeController();
  hub.addController(controller);
  controller.become("reconnecting");
  trainer.become("reconnecting");
  expect(hub.safeReason).toBe("trainer");
  hub.setTrainer(new FakeTrainer());
  expect(hub.safeReason).toBe("controller");
  void hub.removeController(controller);
  expect(hub.safeLow).toBe(false);
});

it("reports a refused command and leaves it out of the answer time", async () => {
  hub.setTarget({ kind: "resistance", level: 10 });
  await ride(2);
  trainer.answer = { ok: false, ackMs: 200, text: "keine Antwort" };
  hub.setTarget({ kind: "resistance", level: 20 });
  expect(await ride(18)).toEqual([20]);
  expect(hub.live).toMatchObject({ lastCommand: "Stufe 20", lastResult: { text: "keine Antwort" }, avgAckMs: 40 });
  expect(await ride(5)).toEqual([20]);
});

it("never commands a trainer that only measures", async () => {
  trainer = new FakeTrainer("sensor");
  hub.setTrainer(trainer);
  hub.setTarget({ kind: "erg", watts: 200 });
  expect(await ride(4)).toEqual([]);
  expect(hub.live.powerW).toBe(120);
});

it("forgets power after 3 s of silence and the pulse after 5", async () => {
  trainer.report({ powerW: 250, cadenceRpm: 90, heartRateBpm: 140 });
  await vi.advanceTimersByTimeAsync(2750);
  expect(hub.live).toMatchObject({ powerW: 250, cadenceRpm: 90, heartRateBpm: 140 });
  const { speedMs } = hub.live;
  await vi.advanceTimersByTimeAsync(1750);
  expect(hub.live).toMatchObject({ powerW: 0, cadenceRpm: 0, heartRateBpm: 140 });
  expect(hub.live.speedMs).toBeLessThan(speedMs);
  await vi.advanceTimersByTimeAsync(500);
  expect(hub.live.heartRateBpm).toBeNull();
});

it("believes strap and cadence sensor before the trainer, and only those attached now", async () => {
  const [oldStrap, strap, sensor] = [new FakeStrap(), new FakeStrap(), new FakeCadenceSensor()];
  hub.setHeartRate(oldStrap);
  hub.setHeartRate(strap);
  hub.setCadenceSensor(sensor);
  strap.onBpm.emit(150);
  sensor.onRpm.emit(95);
  oldStrap.onBpm.emit(60);
  trainer.report({ powerW: 200, cadenceRpm: 80, heartRateBpm: 99 });
  expect(hub.live).toMatchObject({ heartRateBpm: 150, cadenceRpm: 95, cadenceSource: "sensor" });
  hub.setHeartRate(null);
  expect(hub.live.heartRateBpm).toBeNull();
  const leaving = trainer;
  hub.setTrainer(new FakeTrainer());
  leaving.report({ powerW: 999 });
  expect(hub.live.powerW).toBe(200);
});

it.each([
  { strap: 150, trainer: [99, 0], bpm: 150 },
  { strap: 0, trainer: [99, 0], bpm: null },
  { strap: null, trainer: [99, 0], bpm: 99 },
])("a strap that says $strap beside a trainer that says $trainer: $bpm", ({ strap, trainer: reports, bpm }) => {
  if (strap !== null) {
    const worn = new FakeStrap();
    hub.setHeartRate(worn);
    worn.onBpm.emit(strap);
  }
  for (const heartRateBpm of reports) trainer.report({ heartRateBpm });
  expect(hub.live.heartRateBpm).toBe(bpm);
});

it("shifts once a press, after the button was announced, and vibrates where the gears end", async () => {
  const controller = new FakeController();
  hub.addController(controller);
  hub.addController(new FakeController());
  hub.addController(controller);
  const heard: string[] = [];
  hub.onButton.on(({ button, down }) => {
    heard.push(`${button} ${down} in ${hub.gear}`);
  });
  hub.onAction.on((action) => {
    heard.push(`${action} in ${hub.gear}`);
  });
  controller.press("shiftUpR");
  controller.press("shiftUpR", false);
  controller.press("paddleR");
  expect(heard).toEqual(["shiftUpR true in 9", "gearUp in 10", "shiftUpR false in 10", "paddleR true in 10"]);
  expect([hub.controllers.length, hub.controllers.at(-1)]).toEqual([2, controller]);
  hub.setGear(30);
  expect([hub.gear, controller.vibrations]).toEqual([23, []]);
  hub.shift(1);
  expect([hub.gear, controller.vibrations]).toEqual([23, [400]]);
});

it("gives a press to the newest who takes it, and shifts only for the presses that nobody wants", () => {
  const controller = new FakeController();
  hub.addController(controller);
  hub.setGear(23);
  const heard: string[] = [];
  hub.onAction.on((action) => {
    heard.push(`nobody took ${action}`);
  });
  const takers = [
    ["old", "gearUp"],
    ["new", "back"],
  ].map(([name, wanted]) =>
    hub.takeActions((action) => {
      heard.push(`${name}: ${action}`);
      return action === wanted;
    }),
  );
  controller.press("shiftUpR");
  controller.press("b");
  expect([heard.splice(0), controller.vibrations]).toEqual([["new: gearUp", "old: gearUp", "new: back"], []]);
  takers[0]();
  controller.press("shiftUpR");
  expect([heard, controller.vibrations]).toEqual([["new: gearUp", "nobody took gearUp"], [400]]);
});

it("brakes the virtual rider for half a second a wish", async () => {
  await ride(80, { powerW: 250 });
  const { speedMs } = hub.live;
  hub.setBrake(1);
  await ride(4, { powerW: 250 });
  expect(speedMs - hub.live.speedMs).toBeCloseTo(1.25, 0);
  expect(hub.live.distanceM).toBeGreaterThan(100);
});

it("measures how fast the trainer follows a step", async () => {
  hub.setTarget({ kind: "erg", watts: 100 });
  await ride(10, standing);
  await ride(4, { powerW: 100 });
  hub.startStepProbe(200);
  expect(await ride(2, { powerW: 150 })).toEqual([200]);
  trainer.report({ powerW: 189 });
  expect(hub.probe?.reachedMs).toBeNull();
  trainer.report({ powerW: 190 });
  expect(hub.probe).toMatchObject({ fromW: 100, toW: 200, reachedMs: 500 });
});

it("tells of any number of changes once a frame", async () => {
  await vi.advanceTimersByTimeAsync(20);
  let notices = 0;
  hub.onChange.on(() => {
    notices++;
  });
  const version = hub.snapshotVersion;
  for (let i = 0; i < 1000; i++) trainer.report({ powerW: i });
  await vi.advanceTimersByTimeAsync(16);
  expect([notices, hub.snapshotVersion - version]).toEqual([1, 1000]);
});

it("hears a device out while it disconnects, then leaves no listener and no timer", async () => {
  const devices = [trainer, new FakeStrap(), new FakeCadenceSensor(), new FakeController()] as const;
  const [, strap, sensor, controller] = devices;
  hub.setHeartRate(strap);
  hub.setCadenceSensor(sensor);
  hub.addController(controller);
  const released: string[] = [];
  hub.onButton.on(({ button }) => {
    released.push(button);
  });
  controller.disconnect = async () => {
    controller.press("a", false);
  };
  hub.setTrainer(null);
  hub.setHeartRate(null);
  hub.setCadenceSensor(null);
  await hub.removeController(controller);
  hub.start();
  hub.stop();
  await vi.advanceTimersByTimeAsync(100);
  expect(released).toEqual(["a"]);
  expect([...devices.map(({ listeners }) => listeners), vi.getTimerCount()]).toEqual([0, 0, 0, 0, 0]);
});

it("rides by the settings it was given", async () => {
  const saved: unknown[] = [];
  const own = new TrainerHub({
    saveSettings: (settings) => {
      saved.push(settings);
    },
  });
  const settings = {
    ...defaultSettings,
    chainring: 50,
    riderName: "A name longer than twenty letters",
    limits: { ...defaultSettings.limits, maxWatt: 150 },
  };
  own.applySettings(settings);
  own.setTarget({ kind: "erg", watts: 250 });
  expect(saved).toEqual([settings]);
  expect([own.settings.riderName, own.drivetrain.chainring, own.desiredCommand()]).toEqual([
    settings.riderName,
    50,
    { kind: "erg", watts: 150 },
  ]);
});

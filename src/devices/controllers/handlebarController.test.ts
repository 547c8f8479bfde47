import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeBluetooth } from "../../../tests/tools/fakeBluetooth";
import { FakeController, leftKeys } from "../../../tests/tools/fakeController";
import { deviceLogChanged } from "../../core/deviceLog";
import type { Unsubscribe } from "../../core/emitter";
import { freeRideCommand } from "../../core/trainer/commands";
import { TrainerHub } from "../../core/trainerHub";
import { Bluetooth } from "../bluetooth/bluetooth";
import { SimTrainer } from "../sensors/simTrainer";
import { HandlebarController } from "./handlebarController";
import { controllerUuids, hapticPulse } from "./protocol";

const silent = "Controller antwortet nicht. Controller einschalten (Taste drücken, LED blinkt).";
const log: string[] = [];
/** Button presses and changes of state, in their order. */
const heard: string[] = [];
let stopLog: Unsubscribe;
let central: FakeBluetooth;
let hub: TrainerHub;

beforeEach(() => {
  vi.useFakeTimers();
  log.length = heard.length = 0;
  stopLog = deviceLogChanged.on(({ source, text }) => log.push(`${source}: ${text}`));
  central = new FakeBluetooth();
  hub = new TrainerHub();
});
afterEach(async () => {
  hub.stop();
  hub.setTrainer(null);
  await Promise.all(hub.controllers.map((controller) => hub.removeController(controller)));
  await vi.advanceTimersByTimeAsync(100);
  stopLog();
  expect([vi.getTimerCount(), central.overlaps]).toEqual([0, 0]);
  vi.useRealTimers();
});

function attach(device: FakeController): HandlebarController {
  central.add(device);
  const driver = new HandlebarController(device.id, device.name, undefined, new Bluetooth(central, false));
  let state = driver.state;
  driver.onState.on(() => {
    if (state !== driver.state) heard.push((state = driver.state));
  });
  hub.onButton.on(({ button, down }) => heard.push(`${button} ${down ? "down" : "up"}`));
  hub.addController(driver);
  driver.connect().catch(() => {});
  return driver;
}

/** Keys are made and packets decrypted in real time, so the faked clock moves in small steps until the check passes. */
const soon = (check: () => void) => vi.waitFor(check, { interval: 1, timeout: 20_000 });

async function connected(device: FakeController): Promise<HandlebarController> {
  const driver = attach(device);
  await vi.advanceTimersByTimeAsync(3200);
  await soon(() => expect(driver.state).toBe("connected"));
  heard.length = log.length = 0;
  return driver;
}

it.each([
  { talk: "plainly", mode: "klar" },
  { talk: "encrypted", mode: "verschlüsselt" },
] as const)("a controller that talks $talk: its buttons work, and it vibrates", async ({ talk, mode }) => {
  const device = new FakeController(talk);
  const driver = await connected(device);
  for (const message of [leftKeys.up, leftKeys.paddle, leftKeys.none, leftKeys.shift]) device.say(message);
  await soon(() => expect(heard).toEqual(["up down", "paddleL down", "up up", "paddleL up", "shiftUpL down"]));
  expect([driver.mode, driver.side, driver.battery, driver.source, hub.gear]).toEqual([
    mode,
    "left",
    64,
    "Controller L",
    8,
  ]);

  device.writes.length = 0;
  void driver.vibrate(500);
  await soon(() => expect(device.writes).toHaveLength(2));
  expect(device.writes.map((bytes) => device.peer?.open(Uint8Array.from(bytes)) ?? bytes)).toEqual([
    [...hapticPulse],
    [...hapticPulse],
  ]);
});

it("a controller that never answers: said after 7 s, tried again every 5 s, and the resistance stays", async () => {
  const device = new FakeController("never");
  const driver = attach(device);
  await vi.advanceTimersByTimeAsync(3200);
  await soon(() => expect(device.writes).toHaveLength(2));
  await vi.advanceTimersByTimeAsync(4100);
  expect([driver.state, log.at(-1), hub.safeLow]).toEqual(["error", `Controller ?: ${silent}`, false]);
  device.talk = "plainly";
  await vi.advanceTimersByTimeAsync(4500);
  expect(device.attempts).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1000);
  expect([driver.state, device.attempts.length]).toEqual(["connected", 2]);
});

it("a controller that needs 5 s for its plain answer: connected, and its buttons work", async () => {
  const device = new FakeController("never");
  const driver = attach(device);
  await vi.advanceTimersByTimeAsync(5000);
  device.notify(controllerUuids.async, [...new TextEncoder().encode("RideOn")]);
  await soon(() => expect(device.writes).toHaveLength(2));
  await vi.advanceTimersByTimeAsync(4000);
  await soon(() => expect([driver.state, driver.mode]).toEqual(["connected", "klar"]));
  device.say(leftKeys.up);
  await soon(() => expect(heard).toContain("up down"));
});

it("a controller that drops the link with a paddle held: paddle released, free ride until it is back", async () => {
  const trainer = new SimTrainer();
  hub.setTrainer(trainer);
  await trainer.connect();
  hub.start();
  hub.setTarget({ kind: "erg", watts: 200 });
  const device = new FakeController("plainly");
  const driver = await connected(device);
  device.say(leftKeys.paddle);
  await soon(() => expect(hub.snapshots.get(driver)?.analogLR).toBe(-0.8));

  const send = vi.spyOn(trainer, "send");
  device.drop();
  expect(heard).toEqual(["paddleL down", "paddleL up", "reconnecting"]);
  expect([send.mock.lastCall, hub.safeReason, hub.snapshots.size]).toEqual([[freeRideCommand], "controller", 0]);
  await driver.vibrate();
  await vi.advanceTimersByTimeAsync(2400);
  expect(send.mock.calls.every(([command]) => command.kind === "sim")).toBe(true);
  await vi.advanceTimersByTimeAsync(3000);
  expect([driver.state, hub.safeReason, send.mock.lastCall]).toEqual(["connected", "", [{ kind: "erg", watts: 200 }]]);
});

it("a controller that drops the link while a press is being decrypted: the press is forgotten", async () => {
  const device = new FakeController("encrypted");
  const driver = await connected(device);
  device.say(leftKeys.paddle);
  // Long enough for the decryption to begin, not to end.
  for (let i = 0; i < 5; i++) await Promise.resolve();
  device.drop();
  await vi.advanceTimersByTimeAsync(5700);
  await soon(() => expect(driver.state).toBe("connected"));
  expect(heard).toEqual(["reconnecting", "connected"]);
});

it("a controller that sends a damaged packet: one unreadable line, and the next press counts", async () => {
  const device = new FakeController("encrypted");
  await connected(device);
  const damaged = device.packet(leftKeys.up);
  damaged[5]! ^= 1;
  device.notify(controllerUuids.async, damaged);
  device.notify(controllerUuids.async, [1, 2, 3]);
  device.say(leftKeys.shift);
  await soon(() => expect(heard).toEqual(["shiftUpL down"]));
  expect(log.map((line) => line.replace(/ [\da-f ]+$/, ""))).toEqual([
    "Controller ?: Async (nicht lesbar: CCM: Tag ungültig)",
    "Controller ?: Async (nicht lesbar: Paket zu kurz)",
    "Controller ?: Async",
  ]);
});

it("a controller whose press removes it: nothing stays held", async () => {
  const device = new FakeController("plainly");
  const driver = await connected(device);
  hub.onAction.on(() => {
    void hub.removeController(driver);
  });
  device.say([7, 8, 1, 0x10, 0, 0x18, 0]);
  await soon(() => expect(driver.state).toBe("idle"));
  expect([heard, hub.snapshots.size, device.link]).toEqual([["up down", "up up", "idle"], 0, undefined]);
});

it("a controller removed while it connects: idle, and the link is closed", async () => {
  const device = new FakeController("never");
  const driver = attach(device);
  await vi.advanceTimersByTimeAsync(1000);
  await hub.removeController(driver);
  await vi.advanceTimersByTimeAsync(20);
  expect([driver.state, device.link, device.attempts.length]).toEqual(["idle", undefined, 1]);
});

it.each([
  { at: "error", talk: "never", attempts: 1 },
  { at: "reconnecting", talk: "plainly", attempts: 1 },
  { at: "connecting", talk: "plainly", attempts: 0 },
] as const)('a controller removed on the news "$at": nobody tries again', async ({ at, talk, attempts }) => {
  const device = central.add(new FakeController(talk));
  const driver = new HandlebarController(device.id, device.name, undefined, new Bluetooth(central, false));
  driver.onState.on((state) => {
    if (state === at) void hub.removeController(driver);
  });
  hub.addController(driver);
  driver.connect().catch(() => {});
  await vi.advanceTimersByTimeAsync(3200);
  await soon(() => expect(device.writes).toHaveLength(talk === "never" ? 2 : attempts));
  device.drop();
  await vi.advanceTimersByTimeAsync(15_000);
  expect([driver.state, device.attempts.length]).toEqual(["idle", attempts]);
});

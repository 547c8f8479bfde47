import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeBluetooth } from "../../../tests/tools/fakeBluetooth";
import { FakeHeartRateStrap, FakeSmartTrainer } from "../../../tests/tools/fakeSmartTrainer";
import { Bluetooth } from "./bluetooth";
import { errorText, withTimeout } from "./timeout";
import { deviceInfoUuids, heartRateUuids } from "./uuids";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** How a promise ends: `text` becomes "ok" or the message of the failure. */
function outcome(promise: Promise<unknown>): { text: string } {
  const seen = { text: "" };
  promise.then(
    () => {
      seen.text = "ok";
    },
    (error: unknown) => {
      seen.text = errorText(error);
    },
  );
  return seen;
}

it.each([
  [8000, "8 s"],
  [2500, "3 s"],
])("a step that takes over %d ms is told as %s", async (ms, seconds) => {
  const step = outcome(withTimeout(new Promise(() => {}), ms, "Akku"));
  await vi.advanceTimersByTimeAsync(ms);
  expect([step.text, vi.getTimerCount()]).toEqual([`Akku: keine Antwort nach ${seconds}`, 0]);
});

it("a page that is held for seconds at a time gives a step as many turns as it has seconds", async () => {
  const step = outcome(withTimeout(new Promise(() => {}), 8000, "Messwerte"));
  for (let turn = 1; turn < 8; turn++) await vi.advanceTimersToNextTimerAsync();
  expect(step.text).toBe("");
  await vi.advanceTimersToNextTimerAsync();
  expect(step.text).toBe("Messwerte: keine Antwort nach 8 s");
});

it("starts again after a failed start, and only once after a good one", async () => {
  const central = new FakeBluetooth();
  central.initialize = vi.fn(async () => {}).mockRejectedValueOnce(new Error("No Bluetooth radio available."));
  const bluetooth = new Bluetooth(central, false);
  const both = [outcome(bluetooth.bleReady()), outcome(bluetooth.bleReady())];
  await vi.advanceTimersByTimeAsync(0);
  expect(both.map(({ text }) => text)).toEqual(["No Bluetooth radio available.", "No Bluetooth radio available."]);
  await bluetooth.bleReady();
  await bluetooth.bleReady();
  expect(central.initialize).toHaveBeenCalledTimes(2);
});

it("an operation that hangs gives way to the next one, which has all of its own time", async () => {
  const central = new FakeBluetooth();
  const device = central.add(new FakeSmartTrainer());
  const link = new Bluetooth(central, false).link(device.id);
  const opened = link.open();
  await vi.advanceTimersByTimeAsync(100);
  await opened;
  device.isDeaf = true;
  const hanging = outcome(link.read(deviceInfoUuids.service, deviceInfoUuids.manufacturer, "Hersteller"));
  const waiting = outcome(link.services());
  await vi.advanceTimersByTimeAsync(4000);
  expect([hanging.text, waiting.text]).toEqual(["Hersteller: keine Antwort nach 4 s", ""]);
  await vi.advanceTimersByTimeAsync(20_900);
  expect(waiting.text).toBe("");
  await vi.advanceTimersByTimeAsync(100);
  expect([waiting.text, central.overlaps]).toEqual(["Dienste: keine Antwort nach 20 s", 0]);

  const abandoned = outcome(link.services());
  link.close();
  await vi.advanceTimersByTimeAsync(0);
  expect([abandoned.text, device.link]).toEqual(["Verbindung beendet", undefined]);
});

it.each([
  { isAndroid: true, atMs: [0, 50] },
  { isAndroid: false, atMs: [0, 0] },
])("connects on Android ($isAndroid) begin at $atMs ms", async ({ isAndroid, atMs }) => {
  const central = new FakeBluetooth({ isAndroid });
  const devices = [central.add(new FakeSmartTrainer()), central.add(new FakeHeartRateStrap())];
  const bluetooth = new Bluetooth(central, isAndroid);
  const startedAt = Date.now();
  const opened = Promise.all(devices.map(({ id }) => bluetooth.link(id).open()));
  await vi.advanceTimersByTimeAsync(200);
  await opened;
  expect(devices.map(({ attempts }) => (attempts[0] ?? 0) - startedAt)).toEqual(atMs);
});

it("two users share a link: values and losses reach both, the first to leave cuts nothing", async () => {
  const central = new FakeBluetooth();
  const strap = central.add(new FakeHeartRateStrap());
  const bluetooth = new Bluetooth(central, false);
  const heard: string[] = [];
  const users = ["A", "B", "C"].map((name) => {
    const link = bluetooth.link(strap.id);
    link.onLost.on(() => heard.push(`${name} lost`));
    void link
      .open()
      .then(() =>
        link.subscribe(heartRateUuids.service, heartRateUuids.measurement, "Puls", ([, bpm]) =>
          heard.push(`${name} ${bpm}`),
        ),
      );
    return link;
  });
  await vi.advanceTimersByTimeAsync(200);
  strap.beat(60);
  users[0]?.close();
  strap.beat(61);
  strap.drop();
  expect([heard, strap.attempts.length]).toEqual([["A 60", "B 60", "C 60", "B 61", "C 61", "B lost", "C lost"], 1]);
  expect(() => users[1]?.check()).toThrow("Verbindung verloren");
});

it("the end of an older scan leaves the newer one alone", async () => {
  const central = new FakeBluetooth();
  const bluetooth = new Bluetooth(central, true);
  const stopFirst = await bluetooth.startScan({}, () => {});
  const stopSecond = await bluetooth.startScan({}, () => {});
  await stopFirst();
  expect(central.isScanning).toBe(true);
  await stopSecond();
  expect(central.isScanning).toBe(false);
});

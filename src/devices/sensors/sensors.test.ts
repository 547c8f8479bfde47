import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeBluetooth } from "../../../tests/tools/fakeBluetooth";
import { FakeCscSensor, FakeHeartRateStrap, FakeSmartTrainer } from "../../../tests/tools/fakeSmartTrainer";
import type { TrainerSample } from "../../core/records";
import { Bluetooth } from "../bluetooth/bluetooth";
import { CadenceSensor } from "./cadenceSensor";
import { parseCyclingPower } from "./measurements";
import { crankCounter, wheelCounter, wheelSpeedKmh, type RevEvent } from "./revCounter";
import { SensorTrainer } from "./sensorTrainer";
import { SimTrainer } from "./simTrainer";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it.each<{ sensor: string; events: [RevEvent, atMs: number][]; rpm: number }>([
  {
    sensor: "whose clock starts again",
    events: [
      [{ revs: 1000, time: 60_000 }, 0],
      [{ revs: 1002, time: 1000 }, 1000],
    ],
    rpm: 18.8,
  },
  {
    sensor: "whose count starts again",
    events: [
      [{ revs: 65_535, time: 0 }, 0],
      [{ revs: 1, time: 1024 }, 1000],
    ],
    rpm: 120,
  },
  {
    sensor: "that repeats its last turn for 2 s",
    events: [
      [{ revs: 0, time: 0 }, 0],
      [{ revs: 1, time: 1024 }, 1000],
      [{ revs: 1, time: 1024 }, 3000],
    ],
    rpm: 60,
  },
  {
    sensor: "that repeats it for 2.6 s",
    events: [
      [{ revs: 0, time: 0 }, 0],
      [{ revs: 1, time: 1024 }, 1000],
      [{ revs: 1, time: 1024 }, 3600],
    ],
    rpm: 0,
  },
  {
    sensor: "whose clock went round twice while it rested",
    events: [
      [{ revs: 0, time: 0 }, 0],
      [{ revs: 1, time: 256 }, 128_250],
    ],
    rpm: 0.5,
  },
  {
    sensor: "whose clock goes on while it rests",
    events: [
      [{ revs: 0, time: 0 }, 0],
      [{ revs: 0, time: 40_960 }, 40_000],
      [{ revs: 0, time: 16_384 }, 80_000],
      [{ revs: 1, time: 17_408 }, 81_000],
    ],
    rpm: 60,
  },
  {
    sensor: "that jumps by 10 turns",
    events: [
      [{ revs: 0, time: 0 }, 0],
      [{ revs: 1, time: 1024 }, 1000],
      [{ revs: 11, time: 2048 }, 2000],
    ],
    rpm: 60,
  },
])("a crank sensor $sensor: $rpm rpm", ({ events, rpm }) => {
  const counter = crankCounter();
  const rates = events.map(([event, atMs]) => counter.update(event, atMs));
  expect(rates.at(-1)).toBeCloseTo(rpm, 1);
});

it.each([1024, 2048])("a wheel at 60 km/h reads 60, with %d ticks per second", (ticksPerS) => {
  const counter = wheelCounter(ticksPerS);
  const turnsPerS = 60 / 3.6 / 2.105;
  counter.update({ revs: 0, time: 0 }, 0);
  expect(wheelSpeedKmh(counter.update({ revs: 8, time: Math.round((8 / turnsPerS) * ticksPerS) }, 1000))).toBeCloseTo(
    60,
    0,
  );
});

it("finds the crank behind the pedals' balance, and no wheel in a message that ends too early", () => {
  expect(parseCyclingPower(Uint8Array.of(0x21, 0, 100, 0, 50, 7, 0, 9, 0))).toEqual({
    powerW: 100,
    crank: { revs: 7, time: 9 },
  });
  expect(parseCyclingPower(Uint8Array.of(0x10, 0, 100, 0, 1, 0, 0, 0))).toEqual({ powerW: 100 });
});

async function connected<T extends { connect(): Promise<void> }>(driver: T): Promise<T> {
  void driver.connect();
  await vi.advanceTimersByTimeAsync(1000);
  return driver;
}

it("a speed and cadence sensor in the trainer's place measures both, but no power", async () => {
  const central = new FakeBluetooth();
  const device = central.add(new FakeCscSensor());
  const driver = await connected(new SensorTrainer(device.id, device.name, new Bluetooth(central, false)));
  const samples: TrainerSample[] = [];
  driver.onSample.on((sample) => samples.push(sample));
  device.count({ revs: 10, time: 0 }, { revs: 5, time: 0 });
  device.count({ revs: 14, time: 1024 }, { revs: 6, time: 768 });
  expect(samples.at(-1)).toEqual({ t: Date.now(), cadenceRpm: 80, speedKmh: expect.closeTo(30.3, 1) });
  expect([driver.state, driver.info, await driver.send()]).toMatchObject([
    "connected",
    { Art: "Trittsensor" },
    { ok: false, text: "nur Messung" },
  ]);
  await driver.disconnect();
});

it("a power meter never measures less than nothing", async () => {
  const central = new FakeBluetooth();
  const device = central.add(new FakeSmartTrainer());
  const driver = await connected(new SensorTrainer(device.id, device.name, new Bluetooth(central, false)));
  const powers: unknown[] = [];
  driver.onSample.on(({ powerW }) => powers.push(powerW));
  device.turnCrank();
  device.notify("00002a63-0000-1000-8000-00805f9b34fb", [0, 0, 0xfb, 0xff]);
  expect([powers, driver.info]).toEqual([[120, 0], { Art: "Leistungsmesser", Hersteller: "AB" }]);
  await driver.disconnect();
});

it("a strap in the cadence sensor's place is told apart, and its link closed", async () => {
  const central = new FakeBluetooth();
  const device = central.add(new FakeHeartRateStrap());
  const driver = new CadenceSensor(device.id, device.name, new Bluetooth(central, false));
  const failed = expect(driver.connect()).rejects.toThrow("Keine Trittfrequenz gefunden.");
  await vi.advanceTimersByTimeAsync(1000);
  await failed;
  expect([driver.state, device.link]).toEqual(["error", undefined]);
});

it("the simulated rider does what the trainer is told, and rolls out without pedalling", async () => {
  const trainer = await connected(new SimTrainer(() => 0.5));
  let last: TrainerSample = { t: 0 };
  trainer.onSample.on((sample) => {
    last = sample;
  });
  void trainer.send({ kind: "erg", watts: 200 });
  await vi.advanceTimersByTimeAsync(120_000);
  expect(last).toMatchObject({ powerW: 200, cadenceRpm: 85 });
  expect(last.heartRateBpm).toBeGreaterThan(150);
  const { speedKmh = 0 } = last;
  expect(speedKmh).toBeGreaterThan(25);
  trainer.cadenceRpm = 0;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(last).toMatchObject({ powerW: 0, cadenceRpm: 0 });
  expect(last.speedKmh).toBeLessThan(speedKmh - 5);
  await trainer.disconnect();
  expect(vi.getTimerCount()).toBe(0);
});

import type { ScanResult } from "@capacitor-community/bluetooth-le";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeBluetooth } from "../../tests/tools/fakeBluetooth";
import { FakeController } from "../../tests/tools/fakeController";
import { FakeCscSensor, FakeHeartRateStrap, FakeSmartTrainer } from "../../tests/tools/fakeSmartTrainer";
import { TrainerHub } from "../core/trainerHub";
import { Bluetooth } from "./bluetooth/bluetooth";
import { cscUuids, cyclingPowerUuids, ftmsUuids, heartRateUuids } from "./bluetooth/uuids";
import { DeviceConnector } from "./deviceConnector";
import { classifyAdvert, trainerProtocolOf, type FoundDevice } from "./foundDevices";
import { loadSavedDevices, saveSavedDevices, type SavedDevices } from "./savedDevices";

let central: FakeBluetooth;
let hub: TrainerHub;
let connector: DeviceConnector;
let stored: string | null;
const place = {
  get: () => stored,
  set: (_key: string, text: string) => {
    stored = text;
  },
};

beforeEach(() => {
  vi.useFakeTimers();
  // Simulated controllers listen to the window's keys.
  for (const name of ["addEventListener", "removeEventListener"]) vi.stubGlobal(name, () => {});
  stored = null;
  central = new FakeBluetooth();
  hub = new TrainerHub({ saveSettings: () => undefined });
  connector = new DeviceConnector(hub, new Bluetooth(central, false), place);
});
afterEach(async () => {
  hub.setTrainer(null);
  hub.setHeartRate(null);
  hub.setCadenceSensor(null);
  await Promise.all(hub.controllers.map((controller) => hub.removeController(controller)));
  await vi.advanceTimersByTimeAsync(1000);
  expect(vi.getTimerCount()).toBe(0);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const data = (...bytes: number[]) => new DataView(Uint8Array.from(bytes).buffer);

it.each<{ heard: Partial<ScanResult>; found: Partial<FoundDevice> | null }>([
  {
    heard: { manufacturerData: { "0x094a": data(3) }, uuids: [heartRateUuids.service] },
    found: { kind: "controller", name: "Zwift", advert: { model: "play", side: "left" } },
  },
  {
    heard: { manufacturerData: { 2378: data(8) }, localName: "Zwift Ride" },
    found: { kind: "controller", name: "Zwift Ride", advert: { model: "ride", side: "left" } },
  },
  {
    heard: { manufacturerData: { 2378: data() }, localName: "ZWIFT CLICK" },
    found: { kind: "controller", name: "ZWIFT CLICK" },
  },
  {
    heard: { uuids: [cyclingPowerUuids.service, ftmsUuids.service.toUpperCase()] },
    found: { kind: "trainer", name: "Trainer", proto: "ftms" },
  },
  {
    heard: { uuids: [cscUuids.service, cyclingPowerUuids.service] },
    found: { kind: "trainer", name: "Sensor", proto: "sensor" },
  },
  { heard: { uuids: [cscUuids.service], localName: "Wahoo" }, found: { kind: "cadence", name: "Wahoo" } },
  { heard: { uuids: [heartRateUuids.service] }, found: { kind: "hr", name: "Pulsgurt" } },
  { heard: { localName: "Kopfhörer" }, found: null },
])("a scan tells $found.kind from its signal", ({ heard, found }) => {
  const result = classifyAdvert({ device: { deviceId: "1" }, rssi: -60, ...heard });
  expect(result).toEqual(found && { deviceId: "1", rssi: -60, ...found });
});

it("a scan tells of each device once", async () => {
  const found: string[] = [];
  const stop = await connector.scanDevices(({ name }) => found.push(name));
  const strap = { device: { deviceId: "2" }, uuids: [heartRateUuids.service] };
  central.advertise(strap);
  central.advertise(strap);
  await stop();
  expect(found).toEqual(["Pulsgurt"]);
});

it.each([
  { services: [], proto: "ftms" },
  { services: [cscUuids.service], proto: "sensor" },
  { services: [cyclingPowerUuids.service, ftmsUuids.service], proto: "ftms" },
])("a trainer with $services.length known services talks $proto", ({ services, proto }) => {
  expect(trainerProtocolOf(services)).toBe(proto);
});

it("remembers side by side what connects, picked from the chooser and asked how it talks", async () => {
  for (const [kind, device] of [
    ["trainer", new FakeSmartTrainer()],
    ["hr", new FakeHeartRateStrap()],
    ["cadence", new FakeCscSensor()],
  ] as const) {
    central.picked = central.add(device);
    void connector.connectDevice(await connector.requestDeviceOfKind(kind));
  }
  await vi.advanceTimersByTimeAsync(2000);
  expect([hub.trainer?.kind, hub.trainer?.state, hub.heartRate?.state, hub.cadenceSensor?.state]).toEqual([
    "ftms",
    "connected",
    "connected",
    "connected",
  ]);
  expect(loadSavedDevices(place)).toEqual({
    trainer: { id: "AA:00:00:00:00:01", name: "Trainer", proto: "ftms" },
    hr: { id: "AA:00:00:00:00:02", name: "Gurt" },
    cadence: { id: "AA:00:00:00:00:03", name: "Sensor" },
  });
  central.picked = null;
  await expect(connector.requestDeviceOfKind("hr")).rejects.toThrow(/cancel/);
});

it("remembers the last two controllers, also one that wakes up late; simulated ones make room", async () => {
  await connector.connectSimulatedControllers();
  expect(await connector.connectSimulatedControllers()).toEqual([]);
  const devices = ["1", "2", "3"].map((id) => central.add(new FakeController("plainly", id)));
  const [first] = devices;
  if (first) first.mood = "refuses";
  for (const { id, name } of [...devices, ...devices]) {
    connector.connectDevice({ deviceId: id, name, kind: "controller" }).catch(() => {});
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(hub.controllers.map(({ kind }) => kind)).toEqual(["zwiftplay", "zwiftplay", "zwiftplay"]);
  expect(loadSavedDevices(place).controllers?.map(({ id }) => id)).toEqual(["2", "3"]);
  if (first) first.mood = "connects";
  await vi.advanceTimersByTimeAsync(6000);
  expect(loadSavedDevices(place).controllers?.map(({ id }) => id)).toEqual(["3", "1"]);
});

it("connects at the start what it remembers; a device that is off only leaves a line", async () => {
  const [trainer, strap] = [central.add(new FakeSmartTrainer()), central.add(new FakeHeartRateStrap())];
  strap.mood = "refuses";
  saveSavedDevices(
    { trainer: { id: trainer.id, name: "Meter", proto: "sensor" }, hr: { id: strap.id, name: "Gurt" } },
    place,
  );
  const done = Promise.all([connector.reconnectSavedDevices(), connector.reconnectSavedDevices()]);
  await vi.advanceTimersByTimeAsync(1000);
  await done;
  expect([hub.trainer?.kind, hub.trainer?.state, hub.heartRate?.state, trainer.attempts.length]).toEqual([
    "sensor",
    "connected",
    "error",
    1,
  ]);
});

it("connects the trainer at once on Android, where devices wait for each other, though a controller is off", async () => {
  central = new FakeBluetooth({ isAndroid: true });
  connector = new DeviceConnector(hub, new Bluetooth(central, true), place);
  const [trainer, controller] = [central.add(new FakeSmartTrainer()), central.add(new FakeController("plainly"))];
  controller.mood = "hangs";
  saveSavedDevices(
    { trainer: { id: trainer.id, name: "T", proto: "ftms" }, controllers: [{ id: controller.id, name: "C" }] },
    place,
  );
  void connector.reconnectSavedDevices();
  await vi.advanceTimersByTimeAsync(1000);
  expect([hub.trainer?.state, hub.controllers[0]?.state]).toEqual(["connected", "connecting"]);
  await Promise.all(hub.controllers.map((one) => hub.removeController(one)));
  await vi.advanceTimersByTimeAsync(20_000);
});

it("simulated devices take the place of a lost trainer, but not of a controller that works", async () => {
  const [trainer, controller] = [central.add(new FakeSmartTrainer()), central.add(new FakeController("plainly"))];
  void connector.connectDevice({ deviceId: trainer.id, name: "T", kind: "trainer", proto: "ftms" });
  void connector.connectDevice({ deviceId: controller.id, name: "C", kind: "controller" });
  await vi.advanceTimersByTimeAsync(2000);
  await connector.ensureSimulatedDevices();
  expect(hub.trainer?.kind).toBe("ftms");
  trainer.drop();
  await connector.ensureSimulatedDevices();
  expect([hub.trainer?.kind, hub.controllers.map(({ kind }) => kind)]).toEqual(["sim", ["zwiftplay"]]);
});

it.each<{ text: string; saved: SavedDevices }>([
  { text: "no text", saved: {} },
  { text: "[1, null]", saved: {} },
  {
    text: '{"trainer":{"id":"1","name":"T","proto":"ant"},"hr":{"id":"2","name":"H"},"cadence":"3"}',
    saved: { hr: { id: "2", name: "H" } },
  },
  {
    text: '{"controllers":[{"id":"1","name":"A"},null,{"id":"2","name":"B","advert":{"model":"car","side":"left"}},{"id":"3","name":"C","advert":{"model":"play","side":"left"}}]}',
    saved: {
      controllers: [
        { id: "2", name: "B" },
        { id: "3", name: "C", advert: { model: "play", side: "left" } },
      ],
    },
  },
])("of the stored text $text the sound members stay", ({ text, saved }) => {
  stored = text;
  expect(loadSavedDevices(place)).toEqual(saved);
});

import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeBluetooth } from "../../tests/tools/fakeBluetooth";
import { FakeHeartRateStrap } from "../../tests/tools/fakeSmartTrainer";
import { TrainerHub } from "../core/trainerHub";
import { Bluetooth } from "./bluetooth/bluetooth";
import { heartRateUuids } from "./bluetooth/uuids";
import { DeviceConnector } from "./deviceConnector";
import { DeviceFinder } from "./deviceFinder";
import { bluetoothErrorText } from "./deviceMessages";

let central: FakeBluetooth;
let hub: TrainerHub;
let strap: FakeHeartRateStrap;
const banners: string[] = [];

function finderIn(system: "app" | "browser"): DeviceFinder {
  const isInApp = system === "app";
  central = new FakeBluetooth({ isAndroid: isInApp });
  strap = central.add(new FakeHeartRateStrap());
  hub = new TrainerHub();
  const connector = new DeviceConnector(hub, new Bluetooth(central, isInApp), { get: () => null, set() {} });
  return new DeviceFinder(connector, isInApp, (error) => banners.push(bluetoothErrorText(error)));
}

/** Lets a running scan hear the strap. */
const advertise = () =>
  central.advertise({
    device: { deviceId: strap.id, name: strap.name },
    localName: strap.name,
    uuids: [heartRateUuids.service],
  });

beforeEach(() => {
  vi.useFakeTimers();
  banners.length = 0;
});
afterEach(async () => {
  hub.setHeartRate(null);
  await vi.advanceTimersByTimeAsync(100);
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

it("a scan ends after 15 s, also when one was stopped 5 s before it began", async () => {
  const finder = finderIn("app");
  await finder.add("trainer");
  await vi.advanceTimersByTimeAsync(5000);
  await finder.add("hr");
  expect(finder.state.scanning).toBe(false);
  await vi.advanceTimersByTimeAsync(5000);
  expect(central.isScanning).toBe(false);
  await finder.add("controller");
  await vi.advanceTimersByTimeAsync(14_900);
  expect([finder.state.scanning, central.isScanning]).toEqual([true, true]);
  await vi.advanceTimersByTimeAsync(200);
  expect([finder.state.scanning, central.isScanning]).toEqual([false, false]);
});

it("lists a device once, and nothing of the scan before", async () => {
  const finder = finderIn("app");
  await finder.add("trainer");
  advertise();
  advertise();
  expect(finder.state.found).toMatchObject([{ deviceId: strap.id, kind: "hr" }]);
  finder.stop();
  expect(finder.state.found).toHaveLength(1);
  await finder.add("trainer");
  expect(finder.state.found).toEqual([]);
  finder.stop();
});

it("stops a scan that was still starting as soon as it has started", async () => {
  const finder = finderIn("app");
  central.initialize = () =>
    new Promise((resolve) => {
      setTimeout(resolve, 3000);
    });
  void finder.add("trainer");
  await vi.advanceTimersByTimeAsync(1000);
  finder.stop();
  await vi.advanceTimersByTimeAsync(3000);
  expect([finder.state.scanning, central.isScanning]).toEqual([false, false]);
});

it("connects what was found, without scanning on", async () => {
  const finder = finderIn("app");
  await finder.add("trainer");
  advertise();
  const connected = finder.connect(finder.state.found[0]!);
  expect(finder.state).toMatchObject({ busy: strap.id, scanning: false });
  await vi.advanceTimersByTimeAsync(500);
  await connected;
  expect([finder.state.busy, hub.heartRate?.state, central.isScanning]).toEqual([null, "connected", false]);
});

it.each([
  { happens: "the rider closes the chooser", fail: "User cancelled the requestDevice() chooser.", banner: [] },
  {
    happens: "the radio is off",
    fail: "Bluetooth is disabled.",
    banner: ["Bluetooth ist ausgeschaltet. Bitte einschalten."],
  },
  {
    happens: "the page may not use it",
    fail: "Permission denied",
    banner: ["Die App darf Bluetooth nicht nutzen. Bitte in den Einstellungen erlauben."],
  },
  {
    happens: "a controller's button asks for the chooser",
    fail: "Must be handling a user gesture to show a permission request.",
    banner: ["Das geht nur mit Maus, Finger oder Tastatur."],
  },
  {
    happens: "the platform gives up",
    fail: "Request timed out",
    banner: ["Gerät antwortet nicht. Näher herangehen und erneut versuchen."],
  },
  { happens: "something else fails", fail: "Out of order", banner: ["Out of order"] },
])("when $happens, the banner says $banner", async ({ fail, banner }) => {
  const finder = finderIn("browser");
  central.requestDevice = () => Promise.reject(new Error(fail));
  const asked = finder.add("hr");
  expect(finder.state.picking).toBe("hr");
  await asked;
  expect([banners, finder.state.picking]).toEqual([banner, null]);
});

it('tells of a connect that the device broke off, although its text says "cancelled"', async () => {
  const finder = finderIn("browser");
  central.picked = strap;
  central.connect = () => Promise.reject(new Error("The connection was cancelled."));
  await finder.add("hr");
  expect(banners).toEqual(["The connection was cancelled."]);
});

it("tells why a scan can't start", async () => {
  const finder = finderIn("app");
  central.initialize = () => Promise.reject(new Error("Bluetooth is not enabled"));
  await finder.add("hr");
  expect([banners, finder.state.scanning]).toEqual([["Bluetooth ist ausgeschaltet. Bitte einschalten."], false]);
});

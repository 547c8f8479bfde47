import { afterEach, expect, it } from "vitest";
import { commands as ble } from "vitest/browser";
import { clicked } from "../../tests/tools/bleClick";
import type { SimulatedDevice } from "../../tests/tools/bleRadio";
import { bikeData } from "../../tests/tools/fakeSmartTrainer";
import { TrainerHub } from "../core/trainerHub";
import { Bluetooth } from "./bluetooth/bluetooth";
import { platformCentral } from "./bluetooth/platformCentral";
import { cyclingPowerUuids, ftmsUuids } from "./bluetooth/uuids";
import { DeviceConnector } from "./deviceConnector";
import type { DeviceKind } from "./foundDevices";

const { service, indoorBikeData, controlPoint } = ftmsUuids;
const yes = Object.fromEntries([0, 4, 5, 7, 0x11].map((op) => [op, [0x80, op, 1]]));
const trainer: SimulatedDevice = {
  address: "AA:00:00:00:00:01",
  name: "Trainer",
  services: {
    [service]: {
      [indoorBikeData]: { props: { notify: true } },
      [controlPoint]: { props: { write: true, indicate: true }, answers: yes },
    },
    [cyclingPowerUuids.service]: { [cyclingPowerUuids.measurement]: { props: { notify: true } } },
  },
};

const hub = new TrainerHub({ saveSettings: () => undefined });
const connector = new DeviceConnector(hub, new Bluetooth(platformCentral, false), { get: () => null, set() {} });

afterEach(async () => {
  hub.stop();
  hub.setTrainer(null);
  hub.setCadenceSensor(null);
  await ble.bleStop();
});

const connect = (kind: DeviceKind) =>
  clicked(async () => connector.connectDevice(await connector.requestDeviceOfKind(kind)));

it("one real link carries a trainer and its crank; it stays when the crank is let go, and comes back after a loss", async () => {
  await ble.bleStart();
  await ble.bleAdd(trainer);
  await ble.blePick(trainer.address);
  hub.start();
  await connect("trainer");
  await connect("cadence");
  expect([hub.trainer?.state, hub.cadenceSensor?.state]).toEqual(["connected", "connected"]);
  hub.setCadenceSensor(null);
  await ble.bleNotify(trainer.address, indoorBikeData, bikeData({ powerW: 187 }));
  expect(hub.live.powerW).toBe(187);
  hub.setTarget({ kind: "resistance", level: 20 });
  await expect.poll(async () => (await ble.bleWrites()).at(-1)?.bytes).toEqual([4, 200]);

  const before = (await ble.bleWrites()).length;
  // Looks for the state while the link is being cut: on a busy machine, the trainer may be connected again before
  // `bleDrop` returns.
  await Promise.all([expect.poll(() => hub.trainer?.state).toBe("reconnecting"), ble.bleDrop(trainer.address)]);
  await expect.poll(() => hub.trainer?.state).toBe("connected");
  await expect
    .poll(async () => (await ble.bleWrites()).slice(before).map(({ bytes }) => bytes[0]))
    .toEqual(expect.arrayContaining([0, 7, 4]));
  await ble.bleNotify(trainer.address, indoorBikeData, bikeData({ powerW: 195 }));
  expect(hub.live.powerW).toBe(195);
});

it("a trainer that takes no orders is connected at the first try, and measures", async () => {
  const { [controlPoint]: _, ...measuring } = trainer.services[service];
  await ble.bleStart();
  await ble.bleAdd({ ...trainer, services: { [service]: measuring } });
  await ble.blePick(trainer.address);
  await connect("trainer");
  expect(hub.trainer).toMatchObject({ state: "connected", info: { Steuerung: "nein" } });
  await ble.bleNotify(trainer.address, indoorBikeData, bikeData({ powerW: 187 }));
  expect(hub.live.powerW).toBe(187);
});

it("a treadmill gives no bike's values", async () => {
  const { [indoorBikeData]: _, ...treadmill } = trainer.services[service];
  await ble.bleStart();
  await ble.bleAdd({ ...trainer, services: { [service]: treadmill } });
  await ble.blePick(trainer.address);
  await expect(connect("trainer")).rejects.toThrow("Weder Leistung noch Trittfrequenz gefunden.");
});

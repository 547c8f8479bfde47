import { BleClient, numberToUUID } from "@capacitor-community/bluetooth-le";
import { afterEach, expect, it, onTestFinished } from "vitest";
import { commands as ble } from "vitest/browser";
import { clicked } from "./bleClick";
import type { SimulatedDevice } from "./bleRadio";

const machine = numberToUUID(0x1826);
const bikeData = numberToUUID(0x2ad2);
const controlPoint = numberToUUID(0x2ad9);
const heart = numberToUUID(0x180d);
const heartRate = numberToUUID(0x2a37);

const trainer: SimulatedDevice = {
  address: "AA:00:00:00:00:01",
  name: "Trainer",
  services: {
    [machine]: {
      [bikeData]: { props: { notify: true } },
      [controlPoint]: {
        props: { write: true, writeWithoutResponse: true, indicate: true },
        answers: { 5: [0x80, 5, 1], 0x11: [0x80, 0x11, 1] },
      },
    },
  },
};
const strap: SimulatedDevice = {
  address: "AA:00:00:00:00:02",
  name: "Strap",
  services: { [heart]: { [heartRate]: { props: { notify: true } } } },
};

async function pick(device: SimulatedDevice): Promise<string> {
  await ble.blePick(device.address);
  const { deviceId } = await clicked(() => BleClient.requestDevice({ services: Object.keys(device.services) }));
  return deviceId;
}

async function turnOn(...devices: SimulatedDevice[]): Promise<void> {
  await ble.bleStart();
  for (const device of devices) await ble.bleAdd(device);
  await BleClient.initialize();
}

/** Every value of one characteristic, as lists of bytes. */
async function listen(deviceId: string, service: string, characteristic: string): Promise<number[][]> {
  const values: number[][] = [];
  await BleClient.startNotifications(deviceId, service, characteristic, (value) => {
    values.push([...new Uint8Array(value.buffer)]);
  });
  return values;
}

const bytes = (...values: number[]) => new DataView(Uint8Array.from(values).buffer);

afterEach(() => ble.bleStop());

it("trainer and strap send side by side, and the trainer answers what it is told", async () => {
  await turnOn(trainer, strap);
  const bike = await pick(trainer);
  const chest = await pick(strap);
  await BleClient.connect(bike);
  await BleClient.connect(chest);
  const speeds = await listen(bike, machine, bikeData);
  const answers = await listen(bike, machine, controlPoint);
  const beats = await listen(chest, heart, heartRate);

  await Promise.all([
    ble.bleNotify(trainer.address, bikeData, [0x44, 0, 9]),
    ble.bleNotify(strap.address, heartRate, [0, 140]),
    ble.bleNotify(trainer.address, bikeData, [0x44, 0, 10]),
  ]);
  expect({ speeds, beats }).toEqual({
    speeds: [
      [0x44, 0, 9],
      [0x44, 0, 10],
    ],
    beats: [[0, 140]],
  });

  await BleClient.write(bike, machine, controlPoint, bytes(5, 200, 0));
  await BleClient.writeWithoutResponse(bike, machine, controlPoint, bytes(0x11, 0));
  await expect
    .poll(() => answers)
    .toEqual([
      [0x80, 5, 1],
      [0x80, 0x11, 1],
    ]);
  expect(await ble.bleWrites()).toEqual([
    { address: trainer.address, characteristic: controlPoint, bytes: [5, 200, 0], withResponse: true },
    { address: trainer.address, characteristic: controlPoint, bytes: [0x11, 0], withResponse: false },
  ]);
});

it("a closed chooser ends the request", async () => {
  await turnOn(trainer);
  await ble.blePick(null);
  await expect(clicked(() => BleClient.requestDevice({ services: [machine] }))).rejects.toThrow(/cancel/i);
});

it("a device changes its mood: refuses, hangs, wakes up", async () => {
  await turnOn(trainer);
  const bike = await pick(trainer);
  await ble.bleMood(trainer.address, "refuses");
  await expect(BleClient.connect(bike)).rejects.toThrow("connecting to the device");
  await ble.bleMood(trainer.address, "hangs");
  await expect(BleClient.connect(bike, undefined, { timeout: 100 })).rejects.toThrow("Connection timeout");
  await ble.bleMood(trainer.address, "connects");
  await BleClient.connect(bike);
  expect(await BleClient.getServices(bike)).toHaveLength(1);
});

it("the link is lost while the page writes, and values arrive again after the next connect", async () => {
  // As the program does it in a browser: operations don't wait for each other.
  BleClient.disableQueue();
  onTestFinished(() => BleClient.enableQueue());
  await turnOn(trainer);
  const bike = await pick(trainer);
  let losses = 0;
  await BleClient.connect(bike, () => losses++);
  await listen(bike, machine, controlPoint);
  const writes = Promise.allSettled(
    Array.from({ length: 20 }, (_, i) => BleClient.write(bike, machine, controlPoint, bytes(5, i))),
  );
  await ble.bleDrop(trainer.address);
  await writes;
  await expect.poll(() => losses).toBe(1);
  await BleClient.connect(bike);
  const speeds = await listen(bike, machine, bikeData);
  await ble.bleNotify(trainer.address, bikeData, [0x44, 0, 11]);
  expect(speeds).toEqual([[0x44, 0, 11]]);
});

it.each([
  {
    left: "a connected device",
    leave: async () => {
      await BleClient.connect(await pick(trainer));
    },
  },
  {
    left: "a connect that hangs",
    leave: async () => {
      const bike = await pick(trainer);
      await ble.bleMood(trainer.address, "hangs");
      BleClient.connect(bike).catch(() => {});
    },
  },
  {
    left: "an open chooser",
    leave: async () => {
      await ble.blePick(strap.address);
      await new Promise<void>((resolve) => {
        clicked(() => {
          resolve();
          return BleClient.requestDevice({ services: [machine] });
        }).catch(() => {});
      });
    },
  },
])("the next test picks the same address although this one leaves $left", async ({ leave }) => {
  await turnOn(trainer);
  await leave();
  await ble.bleStop();

  await turnOn(trainer);
  const bike = await pick(trainer);
  await BleClient.connect(bike);
  expect(await BleClient.getServices(bike)).toHaveLength(1);
});

import { BleClient } from "@capacitor-community/bluetooth-le";
import { afterEach, expect, it } from "vitest";
import { commands as ble } from "vitest/browser";
import { bleContract, contractDevice } from "./bleContract";
import { clicked } from "./blePage";

afterEach(async () => {
  await ble.bleStop();
  BleClient.enableQueue();
});

it.each(bleContract)("the real wrapper keeps the contract: $behaviour", async ({ run, events }) => {
  const { address, services } = contractDevice;
  await ble.bleStart();
  await ble.bleAdd(contractDevice);
  await BleClient.initialize();
  BleClient.disableQueue();
  await ble.blePick(address);
  const { deviceId } = await clicked(() => BleClient.requestDevice({ services: Object.keys(services) }));
  const heard: string[] = [];
  await run({
    central: BleClient,
    deviceId,
    notify: (characteristic, bytes) => ble.bleNotify(address, characteristic, bytes),
    drop: () => ble.bleDrop(address),
    refuse: () => ble.bleMood(address, "refuses"),
  }, (event) => heard.push(event));
  expect(heard).toEqual(events);
});

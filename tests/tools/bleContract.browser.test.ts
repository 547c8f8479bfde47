import { afterEach, expect, it } from "vitest";
import { commands as ble } from "vitest/browser";
import { platformCentral } from "../../src/devices/bluetooth/platformCentral";
import { bleContract, contractDevice } from "./bleContract";
import { clicked } from "./bleClick";

afterEach(async () => {
  await ble.bleStop();
});

it.each(bleContract)("the real wrapper keeps the contract: $behaviour", async ({ run, events }) => {
  const { address, services } = contractDevice;
  await ble.bleStart();
  await ble.bleAdd(contractDevice);
  await platformCentral.initialize();
  platformCentral.disableQueue();
  await ble.blePick(address);
  const { deviceId } = await clicked(() => platformCentral.requestDevice({ services: Object.keys(services) }));
  const heard: string[] = [];
  await run(
    {
      central: platformCentral,
      deviceId,
      notify: (characteristic, bytes) => ble.bleNotify(address, characteristic, bytes),
      drop: () => ble.bleDrop(address),
      refuse: () => ble.bleMood(address, "refuses"),
    },
    (event) => heard.push(event),
  );
  expect(heard).toEqual(events);
});

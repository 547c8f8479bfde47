import { expect, it } from "vitest";
import { bleContract, contractDevice } from "./bleContract";
import { FakeBluetooth } from "./fakeBluetooth";
import { FakeDevice } from "./fakeDevice";

it.each(bleContract)("the fake keeps the contract: $behaviour", async ({ run, events }) => {
  const central = new FakeBluetooth();
  const device = central.add(new FakeDevice(contractDevice));
  const heard: string[] = [];
  await run(
    {
      central,
      deviceId: device.id,
      notify: async (characteristic, bytes) => device.notify(characteristic, bytes),
      drop: async () => device.drop(),
      refuse: async () => {
        device.mood = "refuses";
      },
    },
    (event) => heard.push(event),
  );
  expect(heard).toEqual(events);
});

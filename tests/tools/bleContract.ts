import { bleUuid } from "../../src/devices/bleUuid";
import type { Central } from "../../src/devices/bluetooth/central";
import type { SimulatedDevice } from "./bleRadio";

const machine = bleUuid(0x1826);
const bikeData = bleUuid(0x2ad2);
const controlPoint = bleUuid(0x2ad9);

export const contractDevice: SimulatedDevice = {
  address: "AA:00:00:00:00:01",
  name: "Trainer",
  services: {
    [machine]: {
      [bikeData]: { props: { notify: true } },
      [controlPoint]: { props: { write: true, indicate: true }, answers: { 5: [0x80, 5, 1] } },
    },
  },
};

/** The device above, already picked by the rider. */
export interface ContractWorld {
  central: Central;
  deviceId: string;
  notify: (characteristic: string, bytes: number[]) => Promise<void>;
  drop: () => Promise<void>;
  refuse: () => Promise<void>;
}

interface Row {
  behaviour: string;
  run: (world: ContractWorld, say: (event: string) => void) => Promise<void>;
  events: string[];
}

/** What the program's Bluetooth layer counts on. Runs against the real wrapper and against the fake one. */
export const bleContract: Row[] = [
  {
    behaviour: "the own disconnect reports a loss before it resolves",
    async run({ central, deviceId }, say) {
      await central.connect(deviceId, () => say("lost"));
      await central.disconnect(deviceId);
      say("disconnected");
      await central.disconnect(deviceId);
    },
    events: ["lost", "disconnected"],
  },
  {
    behaviour: "a second connect replaces the first one's handler",
    async run({ central, deviceId, drop }, say) {
      await central.connect(deviceId, () => say("first lost"));
      await central.connect(deviceId, () => say("second lost"));
      await drop();
    },
    events: ["second lost"],
  },
  {
    behaviour: "a second subscription replaces the first one's handler",
    async run({ central, deviceId, notify }, say) {
      await central.connect(deviceId);
      await central.startNotifications(deviceId, machine, bikeData, () => say("first value"));
      await central.startNotifications(deviceId, machine, bikeData, () => say("second value"));
      await notify(bikeData, [1]);
    },
    events: ["second value"],
  },
  {
    behaviour: "an operation on a lost link fails",
    async run({ central, deviceId, drop }, say) {
      await central.connect(deviceId);
      await drop();
      await central.getServices(deviceId).catch(() => say("no services"));
      await central
        .write(deviceId, machine, controlPoint, new DataView(new ArrayBuffer(1)))
        .catch(() => say("not written"));
    },
    events: ["no services", "not written"],
  },
  {
    behaviour: "a refused connect fails",
    async run({ central, deviceId, refuse }, say) {
      await refuse();
      await central.connect(deviceId).then(
        () => say("connected"),
        () => say("refused"),
      );
    },
    events: ["refused"],
  },
  {
    behaviour: "values come again only after a new subscription",
    async run({ central, deviceId, drop, notify }, say) {
      await central.connect(deviceId);
      await central.startNotifications(deviceId, machine, bikeData, () => say("before"));
      await drop();
      await central.connect(deviceId);
      await notify(bikeData, [1]);
      await central.startNotifications(deviceId, machine, bikeData, (value) => say(`after ${value.getUint8(0)}`));
      await notify(bikeData, [2]);
    },
    events: ["after 2"],
  },
  {
    behaviour: "the device's answer to a write arrives as a value",
    async run({ central, deviceId }, say) {
      await central.connect(deviceId);
      const answered = new Promise<void>((resolve) => {
        void central
          .startNotifications(deviceId, machine, controlPoint, (value) => {
            say(`answered ${value.getUint8(1)}`);
            resolve();
          })
          .then(() => central.write(deviceId, machine, controlPoint, new DataView(Uint8Array.of(5, 200, 0).buffer)));
      });
      await answered;
    },
    events: ["answered 5"],
  },
  {
    behaviour: "a write prepared for the end arrives",
    async run({ central, deviceId }, say) {
      await central.connect(deviceId);
      const write = await central.holdLastWrite(deviceId, machine, controlPoint);
      let answer = () => {};
      const answered = new Promise<void>((resolve) => {
        answer = resolve;
      });
      await central.startNotifications(deviceId, machine, controlPoint, answer);
      write(new DataView(Uint8Array.of(5, 200, 0).buffer));
      await answered;
      say("answered");
    },
    events: ["answered"],
  },
];

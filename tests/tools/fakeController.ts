import { batteryUuids } from "../../src/devices/bluetooth/uuids";
import { controllerUuids } from "../../src/devices/controllers/protocol";
import { ControllerPeer } from "./controllerPeer";
import { FakeDevice } from "./fakeDevice";

const { service, async, syncRx, syncTx } = controllerUuids;
const rideOn = [...new TextEncoder().encode("RideOn")];
const pause = 50;

/** A left handlebar controller. It talks plainly, or only after the exchange of keys, or not at all. */
export class FakeController extends FakeDevice {
  talk: "plainly" | "encrypted" | "never";
  /** The keys of the present connection. */
  peer: ControllerPeer | undefined;
  #sent = 0;

  constructor(talk: "plainly" | "encrypted" | "never", address = "AA:00:00:00:00:07") {
    super({
      address,
      name: "Zwift Play",
      services: {
        [service]: {
          [async]: { props: { notify: true } },
          [syncRx]: { props: { writeWithoutResponse: true } },
          [syncTx]: { props: { indicate: true } },
        },
        [batteryUuids.service]: { [batteryUuids.level]: { props: { read: true, notify: true }, value: [64] } },
      },
    });
    this.talk = talk;
  }

  override take(characteristic: string, bytes: number[]): void {
    super.take(characteristic, bytes);
    if (characteristic !== syncRx || !rideOn.every((byte, i) => bytes[i] === byte)) return;
    const isHello = bytes.length === rideOn.length;
    if (isHello) this.peer = undefined;
    if (this.talk === "plainly" && isHello) setTimeout(() => this.notify(async, rideOn), pause);
    if (this.talk === "encrypted" && !isHello)
      setTimeout(() => {
        this.peer = new ControllerPeer(Uint8Array.from(bytes.slice(8)));
        this.notify(syncTx, [...rideOn, 1, 2, ...this.peer.publicKey]);
      }, pause);
  }

  /** A message as it travels in the present connection. */
  packet(message: readonly number[]): number[] {
    return this.peer ? [...this.peer.seal(this.#sent++, Uint8Array.from(message))] : [...message];
  }

  say(message: readonly number[]): void {
    this.notify(async, this.packet(message));
  }
}

/** Key messages of the left controller. */
export const leftKeys = {
  none: [7, 8, 1],
  up: [7, 8, 1, 0x10, 0],
  shift: [7, 8, 1, 0x30, 0],
  /** Pulled by 80 %. */
  paddle: [7, 8, 1, 0x40, 0x9f, 1],
};

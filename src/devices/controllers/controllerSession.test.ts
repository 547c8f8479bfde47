import { expect, it } from "vitest";
import { ControllerPeer } from "../../../tests/tools/controllerPeer";
import { ControllerSession, createLocalKeys } from "./controllerSession";

it("both ends read each other, and two packets at once have their own counters", async () => {
  const local = await createLocalKeys();
  const controller = new ControllerPeer(local.publicKey);
  const session = await ControllerSession.create(local, controller.publicKey);
  expect(await session.decrypt(controller.seal(0x01020304, Uint8Array.of(7, 8, 1)))).toEqual(Uint8Array.of(7, 8, 1));
  const packets = await Promise.all([session.encrypt(Uint8Array.of(18)), session.encrypt(Uint8Array.of(19))]);
  expect(packets.map((packet) => [...packet.subarray(0, 4)])).toEqual([
    [0, 0, 0, 0],
    [1, 0, 0, 0],
  ]);
  expect(packets.map((packet) => controller.open(packet))).toEqual([[18], [19]]);
});

it("names what is too short", async () => {
  const local = await createLocalKeys();
  await expect(ControllerSession.create(local, new Uint8Array(63))).rejects.toThrow(
    "Öffentlicher Schlüssel muss 64 Byte lang sein",
  );
  const session = await ControllerSession.create(local, new ControllerPeer(local.publicKey).publicKey);
  await expect(session.decrypt(new Uint8Array(7))).rejects.toThrow("Paket zu kurz");
});

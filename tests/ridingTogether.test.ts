import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { startService } from "./tools/service";
import { GroupRideSocket } from "../src/online/groups/live/groupRideSocket";
import type { PeerRow } from "../src/online/groups/protocol/messages";

const ending: (() => Promise<void> | void)[] = [];
afterEach(async () => {
  for (const end of ending.splice(0).reverse()) await end();
  vi.unstubAllGlobals();
});

it("connects the program's own riders through the service, in a room for everybody on a route", async () => {
  vi.stubGlobal("WebSocket", WebSocket);
  const service = await startService();
  ending.push(() => service.close());
  const join = (name: string) => {
    const rows: PeerRow[] = [];
    const phrases: number[] = [];
    const socket = new GroupRideSocket(
      `${service.url.replace("http", "ws")}/api/groups/live`,
      "rebenhang",
      name,
      { onRows: (heard) => rows.push(...heard), onSay: (_, phrase) => phrases.push(phrase) },
      "aero",
    );
    ending.push(() => socket.close());
    return { socket, rows, phrases };
  };
  const [ada, ben] = [join("Ada"), join("Ben")];
  await expect.poll(() => [...ada.socket.names.values(), ...ben.socket.names.values()]).toEqual(["Ben", "Ada"]);
  const telling = setInterval(() => ada.socket.send({ d: 840.2, l: 1.9, v: 8.5, c: 90, p: 240, j: -1 }), 100);
  ending.push(() => clearInterval(telling));
  await expect.poll(() => ben.rows[0]).toMatchObject({ d: 840.2, v: 8.5 });
  expect(ben.socket.say(7)).toBe(true);
  await expect.poll(() => ada.phrases).toEqual([7]);
  // Program and service have the same clock here. The program can't measure the service's more exactly than to half of
  // a message's round trip.
  expect(Math.abs(ada.socket.clock.offsetMs!)).toBeLessThanOrEqual(ada.socket.clock.rttMs! / 2 + 5);
  ada.socket.close();
  await expect.poll(() => ben.socket.names.size).toBe(0);
});

import { EventEmitter } from "node:events";
import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { bench } from "../../../tests/tools/bench";
import { LiveRides } from "./liveRides";

const [riders, roomSize] = [4000, 50];

/** Connections that take everything at once, so that only the service's own work is measured. */
class FastSocket extends EventEmitter {
  readonly OPEN = 1;
  readonly readyState = 1;
  readonly bufferedAmount = 0;
  bytes = 0;
  send(text: string): void { this.bytes += text.length; }
  ping(): void {}
  terminate(): void {}
}

bench(`${riders} riders in rooms of ${roomSize}`, async ({ count, time }) => {
  const rides = new LiveRides({ nowMs: Date.now, steadyMs: () => performance.now(), planOf: () => Promise.resolve({ size: roomSize, startMs: null }), lobby: { register() {}, registered: () => 0 } });
  const sockets = Array.from({ length: riders }, () => new FastSocket());
  const say = (socket: FastSocket, message: object) => socket.emit("message", Buffer.from(JSON.stringify(message)), false);
  for (const [i, socket] of sockets.entries()) {
    rides.route.open(socket as unknown as WebSocket, {} as IncomingMessage);
    say(socket, { t: "hi", v: 1, room: `route-${Math.floor(i / roomSize)}`, name: `Rider ${i}`, b: "road", f: 1 });
  }
  await new Promise((done) => { setTimeout(done, 100); });
  rides.close();
  const row = Buffer.from(JSON.stringify({ t: "s", d: 12_345.6, l: 1.25, v: 9.87, c: 91, p: 245, j: -1 }));
  const hear = () => { for (const socket of sockets) socket.emit("message", row, false); };
  hear();
  for (const socket of sockets) socket.bytes = 0;
  rides.tick();
  count("bytes to each rider, four times a second", sockets[0].bytes, 4096);
  time("a quarter of a second of it, which must take far less", () => {
    hear();
    rides.tick();
  });
  for (const socket of sockets) socket.emit("close");
});

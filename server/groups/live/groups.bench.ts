import { fork } from "node:child_process";
import { EventEmitter, once } from "node:events";
import type { IncomingMessage } from "node:http";
import { join } from "node:path";
import { monitorEventLoopDelay } from "node:perf_hooks";
import type { WebSocket } from "ws";
import { sleep } from "../../../src/core/sleep";
import { bench } from "../../../tests/tools/bench";
import { startService } from "../../../tests/tools/service";
import { LiveRides, turns } from "./liveRides";

const [riders, roomSize] = [4000, 50];

/** Connections that take everything at once, so that only the service's own work is measured. */
class FastSocket extends EventEmitter {
  readonly OPEN = 1;
  readonly readyState = 1;
  readonly bufferedAmount = 0;
  bytes = 0;
  send(text: string): void {
    this.bytes += text.length;
  }
  ping(): void {}
  terminate(): void {}
}

bench(`${riders} riders in rooms of ${roomSize}`, async ({ count, time }) => {
  const rides = new LiveRides({
    exchange: new EventEmitter(),
    nowMs: Date.now,
    steadyMs: () => performance.now(),
    addressOf: () => "::1",
    planOf: () => Promise.resolve({ size: roomSize, startMs: null }),
    lobby: { register() {}, registered: () => 0 },
  });
  const sockets = Array.from({ length: riders }, () => new FastSocket());
  const say = (socket: FastSocket, message: object) =>
    socket.emit("message", Buffer.from(JSON.stringify(message)), false);
  for (const [i, socket] of sockets.entries()) {
    rides.route.open(socket as unknown as WebSocket, {} as IncomingMessage);
    say(socket, { t: "hi", v: 1, room: `route-${Math.floor(i / roomSize)}`, name: `Rider ${i}`, b: "road", f: 1 });
  }
  await new Promise((done) => {
    setTimeout(done, 100);
  });
  rides.close();
  const row = Buffer.from(JSON.stringify({ t: "s", d: 12_345.6, l: 1.25, v: 9.87, c: 91, p: 245, j: -1 }));
  const hear = () => {
    for (const socket of sockets) socket.emit("message", row, false);
  };
  const tellAll = () => {
    for (let i = 0; i < turns; i++) rides.tick();
  };
  hear();
  for (const socket of sockets) socket.bytes = 0;
  tellAll();
  count("bytes to each rider, four times a second", sockets[0].bytes, 4096);
  time("a quarter of a second of it, which must take far less", () => {
    hear();
    tellAll();
  });
  for (const socket of sockets) socket.emit("close");
});

/** Processes that play the riders. Each does the work of as many machines as it has riders. */
const processes = 4;
const measuredS = 10;

const atShare = (sorted: readonly number[], share: number) => sorted[Math.floor(share * sorted.length)];

/** Share of a core that this process uses, measured for a second. */
async function coreShare(): Promise<number> {
  const [before, startMs] = [process.cpuUsage(), performance.now()];
  await sleep(1000);
  const { user, system } = process.cpuUsage(before);
  return (user + system) / 1000 / (performance.now() - startMs);
}

bench(`${riders} riders over real connections`, async ({ count }) => {
  const service = await startService();
  const programs = Array.from({ length: processes }, (_, i) =>
    fork(
      join(import.meta.dirname, "../../../tests/tools/manyRiders.mjs"),
      [
        `${service.url.replace("http", "ws")}/api/groups/live`,
        (i * riders) / processes,
        ((i + 1) * riders) / processes,
        roomSize,
      ].map(String),
      { execArgv: [] },
    ),
  );
  const answers = async () =>
    (await Promise.all(programs.map((program) => once(program, "message") as Promise<[number[]]>))).flatMap(
      ([ages]) => ages,
    );
  const ask = () => {
    const answered = answers();
    for (const program of programs) program.send("");
    return answered;
  };
  try {
    await answers();
    await sleep(2000);
    await ask();
    const stalls = monitorEventLoopDelay({ resolution: 5 });
    stalls.enable();
    const shares: number[] = [];
    while (shares.length < measuredS) shares.push(await coreShare());
    stalls.disable();
    const share = atShare(
      shares.sort((a, b) => a - b),
      0.5,
    );
    const agesMs = (await ask()).sort((a, b) => a - b);
    count("riders that one core carries", Math.round(riders / share));
    count("% of a core for these", 100 * share);
    count("longest stall in ms", stalls.max / 1e6);
    count("ms until others know, median", atShare(agesMs, 0.5));
    count("of the slowest in a hundred", atShare(agesMs, 0.99));
  } finally {
    for (const program of programs) program.kill();
    await service.close();
  }
});

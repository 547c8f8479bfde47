import { WebSocket } from "ws";
import { sleep } from "../../../core/sleep";
import { bench } from "../../../../tests/tools/bench";
import { startService } from "../../../../tests/tools/service";
import { upcomingEvents } from "../protocol/events";
import { shortestTimeS } from "../protocol/routeLengths";
import { GroupRideSocket } from "./groupRideSocket";
import { pageLine } from "./serviceLine";

const [riders, losers] = [60, 10];
const rowEveryMs = 250;
/** Longer than the ten seconds between the service's checks of its connections. */
const measuredMs = 12_000;

/** Waits until something is done, or until it takes too long. */
async function until(isDone: () => boolean): Promise<void> {
  const endMs = performance.now() + measuredMs;
  while (!isDone() && performance.now() < endMs) await sleep(10);
}

/**
 * Everybody in a hall of residence, a studio or a mobile network has the same address: no limit may touch those who
 * only ride.
 */
bench(`${riders} riders of one event behind one address, of whom ${losers} lose their connection at once`, async ({
  count,
}) => {
  Object.assign(globalThis, { WebSocket });
  const [race] = upcomingEvents(Date.now(), 1, () => true);
  const timeS = shortestTimeS(race.routeId, race.laps);
  const aheadMs = race.startAt + 1000 * timeS - Date.now();
  const service = await startService({ now: () => Date.now() + aheadMs });
  let connections = 0;

  const ride = (name: string) => {
    let line: WebSocket;
    let arrived: readonly unknown[] = [];
    let heardMs = 0;
    const gapsMs: number[] = [];
    const socket = new GroupRideSocket(
      `${service.url.replace("http", "ws")}/api/groups/live`,
      race.id,
      name,
      {
        onResults: (rows) => {
          arrived = rows;
        },
        onRows: () => {
          if (heardMs > 0) gapsMs.push(performance.now() - heardMs);
          heardMs = performance.now();
        },
      },
      "road",
      {
        ...pageLine,
        open(address) {
          connections++;
          return (line = new WebSocket(address)) as unknown as globalThis.WebSocket;
        },
      },
    );
    const telling = setInterval(() => socket.send({ d: 1000, l: 0, v: 9, c: 90, p: 200, j: -1 }), rowEveryMs);
    return {
      socket,
      gapsMs,
      arrived: () => arrived.length,
      /** Loses the connection without a word to the service, which keeps the rider's old place for a while. */
      lose() {
        line.pause();
        line.close = () => {};
        line.emit("close", 1006, Buffer.alloc(0));
      },
      leave() {
        clearInterval(telling);
        socket.close();
        line.terminate();
      },
    };
  };
  const all = Array.from({ length: riders }, (_, i) => ride(`Rider ${i}`));
  const areAllOnline = () => all.every(({ socket }) => socket.state === "online");
  const missing = () => all.filter(({ arrived }) => arrived() !== riders).length;
  try {
    await until(areAllOnline);
    await sleep(measuredMs);
    const lostMs = performance.now();
    for (const rider of all.slice(0, losers)) rider.lose();
    await until(areAllOnline);
    const backMs = performance.now() - lostMs;
    await sleep(measuredMs);
    for (const [i, { socket }] of all.entries()) socket.finish(timeS, `token ${i}`, false);
    await until(() => missing() === 0);
    const gapsMs = all
      .slice(losers)
      .flatMap((rider) => rider.gapsMs)
      .sort((a, b) => a - b);
    count("connections that the service refused or ended", connections - riders - losers, 0);
    count("riders who miss somebody in the list of results", missing(), 0);
    count("ms until all were back", backMs);
    count("ms between two words from the others, median", gapsMs[Math.floor(gapsMs.length / 2)]);
    count("of the slowest in a hundred", gapsMs[Math.floor(0.99 * gapsMs.length)]);
  } finally {
    for (const rider of all) rider.leave();
    await service.close();
  }
});

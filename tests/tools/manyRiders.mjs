// Simulates many riders in one process, for benches that measure the service in another.
import { WebSocket } from "ws";

const [address, from, to, roomSize] = [process.argv[2], ...process.argv.slice(3).map(Number)];
const rowEveryMs = 250;
/** Riders who connect at the same time: real ones don't come all at once either. */
const atOnce = 50;
/** Milliseconds that each received position was old when it arrived. */
let agesMs = /** @type {number[]} */ ([]);

const nowMs = () => performance.timeOrigin + performance.now();
/**
 * Riders send the current time in ms as their distance along the road, so that its age is known on arrival. The
 * distance starts anew at this value.
 */
const longestM = 1e6;

/** @param {number} i */
function join(i) {
  const socket = new WebSocket(address);
  return new Promise((done, fail) => {
    socket.on("error", fail);
    socket.on("open", () =>
      socket.send(
        JSON.stringify({
          t: "hi",
          v: 1,
          room: `route-${Math.floor(i / roomSize)}`,
          name: `Rider ${i}`,
          b: "road",
          f: 1,
        }),
      ),
    );
    socket.once("message", () => {
      done(socket);
      setTimeout(
        () =>
          setInterval(
            () =>
              socket.send(`{"t":"s","d":${(nowMs() % longestM).toFixed(1)},"l":1.25,"v":9.87,"c":91,"p":245,"j":-1}`),
            rowEveryMs,
          ),
        rowEveryMs * Math.random(),
      );
    });
    // Only one rider of each room parses what arrives: in reality, that work is spread over as many machines as riders.
    if (i % roomSize === 0)
      socket.on("message", (/** @type {Buffer} */ data) => {
        const text = data.toString();
        if (!text.startsWith('{"t":"r"')) return;
        for (const [, d] of JSON.parse(text).r) agesMs.push((nowMs() - d + longestM) % longestM);
      });
  });
}

for (let i = from; i < to; i += atOnce)
  await Promise.all(Array.from({ length: Math.min(atOnce, to - i) }, (_, n) => join(i + n)));
process.send?.([]);
// The first message starts the measurement, the second one asks for its result.
process.on("message", () => {
  process.send?.(agesMs);
  agesMs = [];
});

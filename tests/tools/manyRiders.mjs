// Many programs that ride in one process, for benches that measure the service in another.
import { WebSocket } from "ws";

const [address, from, to, roomSize] = [process.argv[2], ...process.argv.slice(3).map(Number)];
const rowEveryMs = 250;
/** Few at a time, as riders come. */
const atOnce = 50;
/** How old each row was when it arrived. */
let agesMs = /** @type {number[]} */ ([]);

const nowMs = () => performance.timeOrigin + performance.now();
/** As far along the road as milliseconds have passed: whoever hears it knows when it was said. */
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
    // All others only receive: reading so much would be the work of as many machines.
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
// First to begin, then to tell.
process.on("message", () => {
  process.send?.(agesMs);
  agesMs = [];
});

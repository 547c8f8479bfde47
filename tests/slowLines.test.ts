import { EventEmitter } from "node:events";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { LiveRides } from "../server/groups/live/liveRides";
import { GroupRideSocket } from "../src/online/groups/live/groupRideSocket";
import { FakeSocket } from "./tools/fakeSocket";
import { Wire } from "./tools/faultyNetwork";

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("WebSocket", FakeSocket);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([4, 10])("keeps a rider in the ride for whom everything takes %i s each way", async (delayS) => {
  const rides = new LiveRides({
    exchange: new EventEmitter(),
    nowMs: Date.now,
    steadyMs: Date.now,
    addressOf: () => "::1",
    planOf: () => Promise.resolve({ size: 50, startMs: null }),
    lobby: { register() {}, registered: () => 0 },
  });
  const seen: string[] = [];
  const join = (name: string, delayMs: number) =>
    new GroupRideSocket(
      "ws://x",
      "gr-abcdef",
      name,
      { onJoin: (_, other) => seen.push(`${name} sees ${other}`), onLeave: () => seen.push(`${name} is left`) },
      "road",
      {
        wallMs: Date.now,
        steadyMs: Date.now,
        open: () =>
          new Wire({ delayMs: () => delayMs, steadyMs: Date.now, service: () => rides.route })
            .programEnd as unknown as WebSocket,
      },
    );
  const [ada, ben] = [join("Ada", 20), join("Ben", 1000 * delayS)];
  const pass = async (seconds: number) => {
    for (let i = 0; i < 4 * seconds; i++) {
      for (const socket of [ada, ben]) socket.send({ d: i, l: 0, v: 8, c: 90, p: 200, j: -1 });
      await vi.advanceTimersByTimeAsync(250);
    }
  };
  await pass(70);
  expect([ben.state, seen]).toEqual(["online", ["Ada sees Ben", "Ben sees Ada"]]);
  await pass(120);
  expect(seen).toHaveLength(2);
  // Once Ben is alone, no other rider's values tell his program that the line is still there.
  ada.close();
  await pass(120);
  expect([ben.state, seen.at(-1), seen.length]).toEqual(["online", "Ben is left", 4]);
  ben.close();
  await vi.advanceTimersByTimeAsync(60_000);
  rides.close();
});

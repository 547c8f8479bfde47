import { afterEach, expect, it, vi } from "vitest";
import { FakeSocket } from "../../../../tests/tools/fakeSocket";
import { companionCount } from "../event/companionCount";
import { EventLobbySocket } from "./eventLobbySocket";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("registers what is listed, is online once the clock answers, and replaces a line that hangs", () => {
  vi.useFakeTimers();
  vi.stubGlobal("WebSocket", FakeSocket);
  const sockets: FakeSocket[] = [];
  const said = () => sockets.at(-1)!.said.map(({ t }) => t);
  const open = () => {
    sockets.push(new FakeSocket());
    return sockets.at(-1) as unknown as WebSocket;
  };
  const lobby = new EventLobbySocket(
    "ws://x",
    () => ["ev-a"],
    () =>
      new Map([
        ["ev-a", "token-a1"],
        ["ev-old", "token-o1"],
      ]),
    { open, wallMs: Date.now, steadyMs: Date.now },
  );
  sockets[0].open();
  expect([said(), lobby.state]).toEqual([["reg", "tm", "q"], "connecting"]);
  sockets[0].hear({ t: "tm", c: Date.now(), s: Date.now() + 5000 });
  sockets[0].hear({ t: "n", e: [["ev-a", 4, 2]] });
  expect([lobby.state, lobby.clock.offsetMs, lobby.counts.get("ev-a")]).toEqual([
    "online",
    5000,
    { registered: 4, present: 2 },
  ]);

  // A registration asks for the new count at once, in which riders want to see themselves.
  lobby.register("ev-b", "token-b1", true);
  expect(said().slice(3)).toEqual(["reg", "tm", "q"]);

  // This line hangs by now, but nobody knows it yet.
  lobby.register("ev-b", "token-b1", false);
  vi.advanceTimersByTime(16_500);
  expect([lobby.state, sockets.length]).toEqual(["offline", 1]);
  vi.advanceTimersByTime(1000);
  expect([lobby.state, sockets.length]).toEqual(["connecting", 2]);
  sockets[1].open();
  expect(sockets[1].said.slice(0, 2)).toEqual([
    { t: "reg", e: "ev-b", k: "token-b1", on: false },
    { t: "reg", e: "ev-a", k: "token-a1", on: true },
  ]);
  lobby.close();
  vi.advanceTimersByTime(60_000);
  expect([lobby.state, sockets.length]).toEqual(["offline", 2]);
});

it.each([
  [true, { registered: 4, present: 2 }, true, 0],
  [true, { registered: 1, present: 0 }, true, 2],
  [true, { registered: 1, present: 0 }, false, 0],
  [true, undefined, false, 2],
  [false, { registered: 9, present: 9 }, true, 3],
])("online %s, counts %o, registered %s: %i companions", (isOnline, counts, isRegistered, companions) => {
  expect(companionCount(isOnline, counts, isRegistered)).toBe(companions);
});

import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeSocket } from "../../../../tests/tools/fakeSocket";
import { GroupRideSocket } from "./groupRideSocket";
import { ServerClock } from "./serverClock";

let lines: FakeSocket[];
let steadyMs = 0;
let wrongMs = 0;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("WebSocket", FakeSocket);
  lines = [];
  steadyMs = wrongMs = 0;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function join(handlers = {}) {
  const deps = {
    open: () => {
      const line = new FakeSocket();
      lines.push(line);
      return line as unknown as WebSocket;
    },
    wallMs: () => 1_000_000 + steadyMs + wrongMs,
    steadyMs: () => steadyMs,
  };
  return new GroupRideSocket("ws://x", "gr-abcdef", "Ada", handlers, "road", deps);
}
const pass = (ms: number) => {
  for (let i = 0; i < ms; i += 50) {
    steadyMs += 50;
    vi.advanceTimersByTime(50);
  }
};
const welcome = (id: string) => {
  const line = lines.at(-1)!;
  line.open();
  line.hear({ t: "hi", id, now: 2_000_000, f: 1 });
  return line;
};

it("tries again later and later, and at once after the next welcome", () => {
  const socket = join();
  const starts: number[] = [];
  for (let i = 0; i < 6; i++) {
    const count = lines.length;
    lines.at(-1)!.cut();
    const fromMs = steadyMs;
    while (lines.length === count) pass(50);
    starts.push(Math.round((steadyMs - fromMs) / 1000));
  }
  expect(starts).toEqual([1, 2, 4, 8, 16, 30]);
  welcome("a1");
  lines.at(-1)!.cut();
  const count = lines.length;
  pass(1000);
  expect(lines).toHaveLength(count + 1);
  socket.close();
});

it("takes a line that opens while the next attempt is due, and gives it up as early as any other", () => {
  const socket = join();
  welcome("a1");
  pass(34_000);
  expect([lines.length, socket.state]).toEqual([2, "offline"]);
  welcome("a2");
  pass(14_000);
  expect([lines.length, socket.state]).toEqual([2, "online"]);
  pass(4000);
  expect(lines).toHaveLength(3);
  socket.close();
});

it("gives up a line that hangs, and tells of the finish once more on the next", () => {
  const left: string[] = [];
  const socket = join({ onLeave: (id: string) => left.push(id) });
  const first = welcome("a1");
  first.hear({ t: "in", id: "b1", name: "Ben" });
  socket.finish(61.23456, "token", false);
  pass(14_000);
  expect([lines.length, socket.state]).toEqual([1, "online"]);
  pass(4000);
  expect([lines.length, left]).toEqual([2, ["b1"]]);
  const second = welcome("a2");
  expect(second.said).toContainEqual({ t: "fin", s: 61.235, k: "token", late: false });
  expect([...socket.ownIds]).toEqual(["a1", "a2"]);
  second.hear({ t: "in", id: "a1", name: "Ada" });
  expect(socket.names.size).toBe(0);
  second.hear({ t: "res", r: [["a1", "Ada", 61.235, 0]] });
  socket.close();
  expect(socket.state).toBe("offline");
});

it.each([
  {
    service: "lists it",
    answer: {
      t: "res",
      r: [
        ["b1", "Ben", 60, 0],
        ["a2", "Ada", 61, 0],
      ],
    },
  },
  { service: "knows the ride no more", answer: { t: "end" } },
  { service: "lists only others", answer: { t: "res", r: [["b1", "Ben", 60, 0]] }, staysMs: 300_000 },
])(
  "tells of a finish without a connection although its rider has left, until the service $service",
  ({ answer, staysMs = 0 }) => {
    const heard: unknown[] = [];
    const socket = join({
      onState: (state: unknown) => heard.push(state),
      onJoin: (id: unknown) => heard.push(id),
      onResults: (rows: unknown) => heard.push(rows),
      onRefused: () => heard.push("refused"),
    });
    welcome("a1").cut();
    socket.finish(61, "token", false);
    socket.close();
    const before = heard.length;
    pass(1000);
    const next = welcome("a2");
    expect(next.said).toContainEqual({ t: "fin", s: 61, k: "token", late: false });
    next.hear({ t: "in", id: "b1", name: "Ben" });
    next.hear(answer);
    // Answers to pings keep the connection from being given up.
    for (let ms = 1000; ms < staysMs; ms += 1000) {
      expect(socket.state).toBe("online");
      pass(1000);
      next.hear({ t: "tm", c: steadyMs, s: steadyMs });
    }
    expect([socket.state, next.readyState, heard.length - before]).toEqual(["offline", 3, 0]);
    pass(60_000);
    expect(lines).toHaveLength(2);
  },
);

it("keeps the service's time when the system corrects its clock, and measures anew", () => {
  const socket = join();
  const line = welcome("a1");
  pass(5000);
  const pings = () => line.said.filter(({ t }) => t === "tm").length;
  const [offsetMs, before] = [socket.clock.offsetMs, pings()];
  wrongMs = 30_000;
  expect([offsetMs, socket.clock.offsetMs]).toEqual([1_000_000, 970_000]);
  pass(1000);
  expect(pings()).toBe(before + 1);
  // The clocks also come apart when the machine has slept. The steady one stood still then, so only the new answer is
  // right.
  line.hear({ t: "tm", c: steadyMs, s: 9_000_000 });
  expect(socket.clock.now()).toBe(9_000_000);
  socket.close();
});

it.each([
  { line: "has died", answers: false, backAfterS: 7 },
  { line: "still answers", answers: true, backAfterS: Infinity },
])(
  "asks after a sleep whether the line is still there, and soon has another one when it $line",
  ({ answers, backAfterS }) => {
    const socket = join();
    const line = welcome("a1");
    pass(8000);
    line.hear({ t: "in", id: "b1", name: "Ben" });
    wrongMs = 60_000;
    let sinceS = 0;
    while (lines.length === 1 && sinceS < 30) {
      const before = line.said.length;
      pass(1000);
      sinceS++;
      if (answers && line.said.length > before) line.hear({ t: "tm", c: steadyMs, s: 2_070_000 });
    }
    expect(lines.length === 1 ? Infinity : sinceS).toBe(backAfterS);
    socket.close();
  },
);

it("sees others although the page reads every answer late, and measures on until one comes quickly", () => {
  const delays: number[] = [];
  const socket = join({ onRows: (_: unknown, delaysMs: number[]) => delays.push(...delaysMs) });
  const line = lines[0];
  line.open();
  pass(8000);
  line.hear({ t: "hi", id: "a1", now: 2_000_000, f: 1 });
  line.hear({ t: "in", id: "b1", name: "Ben" });
  line.hear({ t: "r", r: [["b1", 0, 1.9, 0, 0, 0, -1]], a: [100] });
  expect(delays).toEqual([2100]);
  const pings = () => line.said.filter(({ t }) => t === "tm").length;
  pass(6000);
  expect(pings()).toBe(5);
  line.hear({ t: "tm", c: steadyMs - 50, s: 2_006_000 });
  pass(2000);
  const before = pings();
  pass(8000);
  expect(pings()).toBe(before);
  socket.close();
});

it("makes one attempt at a time where no connection can even begin", () => {
  let attempts = 0;
  const deps = {
    open: () => {
      attempts++;
      throw new Error("refused");
    },
    wallMs: () => steadyMs,
    steadyMs: () => steadyMs,
  };
  const socket = new GroupRideSocket("ws://x", "gr-abcdef", "Ada", {}, "road", deps);
  pass(70_000);
  // Attempts at 0, 1, 3, 7, 15, 31 and 61 s.
  expect([attempts, socket.state]).toEqual([7, "offline"]);
  socket.close();
});

it("talks to those who are there, in rooms that take it", () => {
  const socket = join();
  const line = welcome("a1");
  line.hear({ t: "in", id: "b1", name: "Ben" });
  expect([socket.say(3, ["gone"]), socket.say(3), socket.greet(1, ["b1", "gone"])]).toEqual([false, true, true]);
  expect(line.said.at(-1)).toEqual({ t: "g", k: 1, to: ["b1"] });
  line.bufferedAmount = 5000;
  const count = line.said.length;
  socket.send({ d: 1, l: 0, v: 5, c: 80, p: 200, j: -1 });
  expect(line.said).toHaveLength(count);
  socket.close();
});

it("trusts the quickest of the last eight pings, and the first where several are as quick", () => {
  const clock = new ServerClock(() => 0);
  clock.add(0, 5030, 100);
  clock.add(250, 5330, 330);
  clock.add(60_000, 65_000, 60_080);
  expect([clock.offsetMs, clock.rttMs, clock.now()]).toEqual([5040, 80, 5040]);
  for (let sentMs = 61_000; sentMs < 69_000; sentMs += 1000) clock.add(sentMs, sentMs + 5070, sentMs + 100);
  expect([clock.offsetMs, clock.rttMs]).toEqual([5020, 100]);
});

it("keeps the time of a race when the way to the service gets slow, and knows that it is", () => {
  const clock = new ServerClock(() => 0);
  clock.add(0, 5020, 40);
  for (let sentMs = 1000; sentMs < 600_000; sentMs += 30_000) clock.add(sentMs, sentMs + 5000 + 4000, sentMs + 4020);
  expect([clock.offsetMs, clock.rttMs]).toEqual([5000, 4020]);
  // Clocks drift apart in an hour, so a ping that is nearly as quick replaces the old one.
  clock.add(3_600_000, 3_605_400, 3_600_200);
  expect(clock.offsetMs).toBe(5300);
});

it("takes clocks that part slowly for no jump", () => {
  let nowMs = 0;
  const clock = new ServerClock(
    () => nowMs,
    () => 1.0001 * nowMs,
  );
  const jumps: number[] = [];
  for (; nowMs < 3_600_000; nowMs += 1000) if (clock.hasJumped()) jumps.push(nowMs);
  expect(jumps).toEqual([]);
});

import { EventEmitter } from "node:events";
import type { IncomingMessage } from "node:http";
import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { startService } from "../../../tests/tools/service";
import { Limit } from "../../http/limit";
import { parseGroupMessage, type ServiceMessage } from "../../../src/online/groups/protocol/messages";
import { LiveRides, type LiveRidesOptions } from "./liveRides";
import { Room, type Member } from "./room";

const ending: (() => Promise<void> | void)[] = [];
afterEach(async () => {
  for (const end of ending.splice(0).reverse()) await end();
});

/** A program that writes down what it hears. */
async function rider(url: string, room: string, name: string) {
  const socket = new WebSocket(`${url.replace("http", "ws")}/api/groups/live`);
  const heard: ServiceMessage[] = [];
  socket.on("message", (data: Buffer) => {
    heard.push(parseGroupMessage(data.toString())!);
  });
  await new Promise((open) => {
    socket.once("open", open);
  });
  ending.push(() => socket.terminate());
  const say = (message: object) => socket.send(JSON.stringify(message));
  const hears = async <T extends ServiceMessage["t"]>(t: T) => {
    await expect
      .poll(() => heard.map((message) => message.t), { interval: 10, message: `what ${name} hears` })
      .toContain(t);
    return heard.splice(
      heard.findIndex((message) => message.t === t),
      1,
    )[0] as Extract<ServiceMessage, { t: T }>;
  };
  say({ t: "hi", v: 1, room, name, b: "road", f: 1 });
  return { socket, say, hears, heard };
}

it("lets riders on the same route see, greet and leave each other", async () => {
  const service = await startService();
  ending.push(() => service.close());
  const ada = await rider(service.url, "spiegelsee", "Ada");
  const { id: adaId, now } = await ada.hears("hi");
  expect(now).toBeGreaterThan(0);
  const ben = await rider(service.url, "spiegelsee", "Ben");
  const { id: benId } = await ben.hears("hi");
  expect(await ada.hears("in")).toEqual({ t: "in", id: benId, name: "Ben", b: "road" });
  expect((await ben.hears("in")).id).toBe(adaId);

  const saidMs = performance.now();
  ada.say({ t: "s", d: 120.04, l: 1, v: 9, c: 88, p: 210, j: -1 });
  const { rows, ages } = await ben.hears("r");
  expect(rows).toEqual([{ id: adaId, d: 120, l: 1, v: 9, c: 88, p: 210, j: -1 }]);
  expect(ages?.[0]).toBeLessThanOrEqual(Math.ceil(performance.now() - saidMs));
  ben.say({ t: "m", m: 3 });
  expect(await ada.hears("m")).toEqual({ t: "m", id: benId, m: 3 });
  ben.say({ t: "tm", c: 5 });
  expect((await ben.hears("tm")).c).toBe(5);

  for (const nonsense of ["{", '{"t":"s","d":"far"}', '{"t":"hi","v":1,"room":"spiegelsee","name":"Ben"}', "[1]"])
    ben.socket.send(nonsense);
  ben.socket.terminate();
  expect(await ada.hears("out")).toEqual({ t: "out", id: benId });
  const late = await rider(service.url, "gr-abcdef", "Cora");
  expect(await late.hears("end")).toEqual({ t: "end" });
});

it("lets nobody find the rooms of planned rides by guessing", async () => {
  const service = await startService();
  ending.push(() => service.close());
  const guesses = await Promise.all(Array.from({ length: 59 }, () => fetch(`${service.url}/api/groups/friend/ABCDEF`)));
  expect(guesses.map(({ status }) => status)).toEqual(guesses.map(() => 404));
  await (await rider(service.url, "gr-abcdef", "Eve")).hears("end");
  const eve = await rider(service.url, "gr-abcdef", "Eve");
  await eve.hears("full");
  eve.say({ t: "q", e: ["gr-abcdef", "ev-feierabend-202607011600"] });
  expect((await eve.hears("n")).counts.map(({ event }) => event)).toEqual(["ev-feierabend-202607011600"]);
});

const ridesWith = (options: Partial<LiveRidesOptions>) =>
  new LiveRides({
    exchange: new EventEmitter(),
    nowMs: Date.now,
    steadyMs: Date.now,
    addressOf: () => "::1",
    planOf: () => Promise.resolve({ size: 50, startMs: null }),
    lobby: { register() {}, registered: () => 0 },
    ...options,
  });

/** A connection that answers the service's pings for `answersForMs`. */
function join(rides: LiveRides, answersForMs = Infinity) {
  const untilMs = Date.now() + answersForMs;
  const socket = Object.assign(new EventEmitter(), {
    OPEN: 1,
    readyState: 1,
    bufferedAmount: 0,
    send() {},
    ping: () => Date.now() <= untilMs && socket.emit("pong"),
    terminate: () => queueMicrotask(() => socket.emit("close")),
  });
  ending.push(() => {
    socket.terminate();
  });
  rides.route.open(socket as unknown as WebSocket, {} as IncomingMessage);
  const say = (message: object) => {
    socket.emit("message", Buffer.from(JSON.stringify(message)), false);
  };
  say({ t: "hi", v: 1, room: "spiegelsee", name: "Ada", f: 1 });
  return Object.assign(socket, { say });
}

it("lets go of somebody who never reads, also when they ask nothing", async () => {
  const rides = ridesWith({});
  const eve = join(rides);
  await expect.poll(() => rides.riders).toBe(1);
  eve.bufferedAmount = 2e6;
  const ended = vi.spyOn(eve, "terminate");
  join(rides);
  await expect.poll(() => ended).toHaveBeenCalled();
  expect(rides.riders).toBe(1);
});

it("lists no more than 150 finishes from one network, however long it goes on", async () => {
  const keepFinish = vi.fn();
  let [passedMs, address] = [3_600_000, "10.0.0.1"];
  const rides = ridesWith({
    nowMs: () => passedMs,
    steadyMs: () => passedMs,
    addressOf: () => address,
    planOf: () => Promise.resolve({ size: 300, startMs: 0, keepFinish }),
  });
  const finish = async (token: string) => {
    const { say, terminate } = join(rides);
    await expect.poll(() => rides.riders, { interval: 1 }).toBe(1);
    say({ t: "fin", s: 3000, k: token, late: false });
    terminate();
  };
  for (let i = 0; i < 160; i++) await finish(`eve ${i}`);
  passedMs += 3_600_000;
  await finish("eve again");
  expect(keepFinish).toHaveBeenCalledTimes(150);
  address = "10.0.0.2";
  await finish("ada");
  expect(keepFinish).toHaveBeenCalledTimes(151);
});

it("ends a connection that hangs soon after its rider has come back by another one", async () => {
  vi.useFakeTimers();
  ending.push(() => {
    vi.useRealTimers();
  });
  const rides = ridesWith({});
  const ada = join(rides);
  join(rides, 10_000);
  await vi.advanceTimersByTimeAsync(29_000);
  expect(rides.riders).toBe(2);
  await vi.advanceTimersByTimeAsync(2000);
  // Two timers are left: the remaining rider's, and the one by which rooms send.
  expect([rides.riders, vi.getTimerCount()]).toEqual([1, 2]);
  ada.terminate();
  await vi.advanceTimersByTimeAsync(0);
  expect(vi.getTimerCount()).toBe(0);
});

it("counts a finish also when the machine's clock was set back by an hour, and all had to come back", async () => {
  const startMs = Date.now();
  const keepFinish = vi.fn();
  let [passedMs, behindMs] = [0, 0];
  const rides = ridesWith({
    nowMs: () => startMs + passedMs - behindMs,
    steadyMs: () => passedMs,
    planOf: () => Promise.resolve({ size: 50, startMs, keepFinish }),
  });
  [passedMs, behindMs] = [1_800_000, 3_600_000];
  const { say } = join(rides);
  await expect.poll(() => rides.riders).toBe(1);
  say({ t: "fin", s: 1799, k: "token", late: false });
  expect(keepFinish).toHaveBeenCalledOnce();
});

/** A member of a room without a real connection. `hear` gets everything that is sent to them. */
const memberOf = (id: string, hear: (text: string) => void, network = "home"): Member => ({
  id,
  name: id,
  network,
  seat: { waitingBytes: 0, send: (text) => hear(text.toString()) },
  row: "",
  rowAtMs: 0,
  distanceM: 0,
  saysAgainMs: 0,
});

it("lets riders on two machines see, greet and leave each other, finish in one list, and hear when the ride is cancelled", () => {
  const exchange = new EventEmitter();
  const nowMs = () => 600_000;
  const heard: string[] = [];
  const member = (id: string) => memberOf(id, (text) => heard.push(`${id} ${text}`));
  const heardNow = () => heard.splice(0).sort();
  const [ada, ben, cora] = ["ada", "ben", "cora"].map(member);
  const openRoom = (steadyMs: () => number) =>
    new Room(
      "gr-abcdef",
      0,
      { size: 3, startMs: 0 },
      { exchange, nowMs, steadyMs, newFinishes: new Limit(3, steadyMs) },
    );
  let sinceMs = 0;
  const here = openRoom(() => 5000 + sinceMs);
  here.join(ada);
  const there = openRoom(() => 9_000_000 + sinceMs);
  there.join(ben);
  expect(heardNow()).toEqual(['ada {"t":"in","id":"ben","name":"ben"}', 'ben {"t":"in","id":"ada","name":"ada"}']);
  here.join(cora);
  expect([heardNow().length, here.hasSeatFor("home"), there.hasSeatFor("home")]).toEqual([4, false, false]);

  here.take(ada, { t: "s", d: 120, l: 1, v: 9, c: 88, p: 210, j: -1 });
  sinceMs = 40;
  here.tick();
  heardNow();
  sinceMs = 100;
  there.tick();
  expect(heardNow()).toEqual(['ben {"t":"r","r":[["ada",120,1,9,88,210,-1]],"a":[100]}']);
  there.take(ben, { t: "m", m: 3 });
  here.take(ada, { t: "g", k: 1, to: ["ben"] });
  expect(heardNow()).toEqual([
    'ada {"t":"m","id":"ben","m":3}',
    'ben {"t":"g","id":"ada","k":1}',
    'cora {"t":"m","id":"ben","m":3}',
  ]);
  there.take(ben, { t: "fin", s: 590, k: "token", late: false });
  here.tick();
  expect(heardNow()).toContain('ada {"t":"res","r":[["ben","ben",590,0]]}');
  there.leave("ben");
  expect(heardNow()).toEqual(['ada {"t":"out","id":"ben"}', 'cora {"t":"out","id":"ben"}']);
  // Cancelled on a third machine, to which nobody of this ride is connected.
  ridesWith({ exchange }).cancel("gr-abcdef");
  expect(heardNow()).toEqual(['ada {"t":"end"}', 'cora {"t":"end"}']);
});

it("counts each finish once, and none that can't be", () => {
  let now = 1_000_000;
  const room = new Room(
    "gr-abcdef",
    0,
    { size: 50, startMs: now, shortestS: 400 },
    { exchange: new EventEmitter(), nowMs: () => now, steadyMs: () => now, newFinishes: new Limit(2, () => now) },
  );
  const heard: string[] = [];
  const [ada, ben] = ["ada", "ben"].map((id) => memberOf(id, (text) => heard.push(`${id} ${text}`)));
  const [cora, dan] = ["cora", "dan"].map((id) => memberOf(id, () => {}));
  for (const member of [ada, ben, cora, dan]) room.join(member);
  now += 600_000;
  heard.length = 0;
  room.take(ada, { t: "fin", s: 599, k: "token a", late: false });
  room.take(ada, { t: "fin", s: 300, k: "token a", late: false });
  room.take(ada, { t: "fin", s: 300, k: "another token", late: false });
  room.take(ben, { t: "fin", s: 700, k: "token b", late: false });
  room.take(ben, { t: "fin", s: 399, k: "token b", late: false });
  room.tick();
  expect(heard).toEqual(['ada {"t":"res","r":[["ada","ada",599,0]]}', 'ben {"t":"res","r":[["ada","ada",599,0]]}']);

  heard.length = 0;
  const greet = (times: number) => {
    for (let i = 0; i < times; i++) room.take(ben, { t: "g", k: 1, to: ["ada", "nobody"] });
  };
  // A stalled connection may deliver some greetings at once, but nobody can go on at that rate.
  greet(4);
  expect(heard).toHaveLength(4);
  greet(100);
  now += 2600;
  greet(100);
  expect(heard).toHaveLength(6);

  // Cora and Dan's network may add only one more finish.
  heard.length = 0;
  room.take(cora, { t: "fin", s: 598, k: "token c", late: false });
  room.take(dan, { t: "fin", s: 597, k: "token d", late: false });
  room.tick();
  expect(heard[0]).toBe('ada {"t":"res","r":[["cora","cora",598,0],["ada","ada",599,0]]}');
});

it("keeps seats of an event free for others, however many come from one network", () => {
  const room = new Room(
    "ev-race",
    0,
    { size: 300, startMs: 0 },
    { exchange: new EventEmitter(), nowMs: () => 1000, steadyMs: () => 1000, newFinishes: new Limit(1, () => 1000) },
  );
  let seated = 0;
  while (room.hasSeatFor("home")) room.join(memberOf(`r${seated++}`, () => {}));
  expect([seated, room.hasSeatFor("studio")]).toEqual([120, true]);
});

it("tells riders of a full event from others near by each time, and of those far away now and then", () => {
  const room = new Room(
    "ev-race",
    0,
    { size: 300, startMs: 0 },
    { exchange: new EventEmitter(), nowMs: () => 1000, steadyMs: () => 1000, newFinishes: new Limit(300, () => 1000) },
  );
  const heard: string[] = [];
  for (let i = 0; i < 60; i++) {
    const member = memberOf(`r${i}`, (text) => {
      if (i === 0 && text.startsWith('{"t":"r"')) heard.push(text);
    });
    room.join(member);
    room.take(member, { t: "s", d: 100 * i, l: 0, v: 9, c: 90, p: 200, j: -1 });
  }
  for (let i = 0; i < 5; i++) room.tick();
  const told = heard.map((text) => {
    const message = parseGroupMessage(text);
    return message?.t === "r" && [message.rows.length, message.ages?.length];
  });
  expect(told).toEqual([
    [60, 60],
    [10, 10],
    [10, 10],
    [10, 10],
    [60, 60],
  ]);
});

import { beforeEach, expect, it, onTestFinished } from "vitest";
import { WebSocket } from "ws";
import {
  groupRoomId,
  parseGroupRide,
  rideCancellable,
  type GroupRide,
} from "../../../src/online/groups/protocol/rides";
import { startService } from "../../../tests/tools/service";

const start = 1_800_000_000_000;
const minuteMs = 60_000;
const dayMs = 24 * 60 * minuteMs;
let now: number;
let url: string;
let call: (path: string, body?: object) => Promise<[status: number, reply: Record<string, unknown>]>;

beforeEach(async () => {
  now = start - 60 * minuteMs;
  const service = await startService({ now: () => now, steadyNow: () => now });
  onTestFinished(service.close);
  url = service.url;
  call = async (path, body) => {
    const reply = await fetch(
      `${service.url}/api/groups/${path}`,
      body && { method: "POST", headers: { "Content-Type": "application/json" }, body: JSON.stringify(body) },
    );
    return [reply.status, (await reply.json()) as Record<string, unknown>];
  };
});

const keyOf = (letter: string) => letter.repeat(32);
const [ada, ben, cora] = ["a", "b", "c"].map(keyOf);
const plan = { title: 2, route: "rebenhang", start, laps: 2, pace: { m: "w", lo: 2, hi: 2.5 }, bots: 3 };
const rideIn = ([status, reply]: Awaited<ReturnType<typeof call>>): GroupRide => {
  expect(status, JSON.stringify(reply)).toBe(200);
  return parseGroupRide(reply.ride)!;
};
const codeOf = async (key: string, name: string) => ((await call("me", { key, name }))[1].me as { code: string }).code;

it("brings friends to one ride, and each sees it from their side", async () => {
  const adasCode = await codeOf(ada, " Ada\u0000 ");
  expect(await codeOf(ada, "Ada")).toBe(adasCode);
  expect((await call(`friend/${adasCode.toLowerCase()}`))[1]).toEqual({ friend: { code: adasCode, name: "Ada" }, now });
  const ride = rideIn(await call("create", { key: ada, name: "Ada", ride: plan }));
  expect(ride).toMatchObject({
    ...plan,
    org: "Ada",
    mine: true,
    joined: true,
    riders: [{ n: "Ada", me: true, org: true }],
    chat: [],
  });

  await codeOf(ben, "Ben");
  const lists = async (friends: string[]) =>
    ((await call("list", { key: ben, friends }))[1].rides as GroupRide[]).map(({ code, joined }) => [code, joined]);
  expect([await lists([]), await lists([adasCode, "nonsense"])]).toEqual([[], [[ride.code, false]]]);
  expect((await call(`ride/${ride.code}/chat`, { key: ben, m: 1 }))[1].error).toBe("forbidden");
  expect(rideIn(await call(`ride/${ride.code}/join`, { key: ben, name: "Ben" })).riders).toEqual([
    { n: "Ada", me: false, org: true },
    { n: "Ben", me: true, org: false },
  ]);
  expect(rideIn(await call(`ride/${ride.code}/chat`, { key: ben, m: 1 })).chat).toEqual([
    { n: "Ben", m: 1, at: now, me: true },
  ]);
  expect(rideIn(await call(`ride/${ride.code}`, { key: ada })).chat[0].me).toBe(false);
  const linesAfter = async (key: string, m: number, passedMs: number) => {
    now += passedMs;
    return rideIn(await call(`ride/${ride.code}/chat`, { key, m })).chat.length;
  };
  // Ben repeats phrase 1 ("Bin dabei") because the answer was late, Ada says it as well, and Ben answers her with it.
  // Then he presses 11 ("Schaffe es heute nicht") by mistake, takes it back with 1, and says 1 again later.
  const said = [
    [ben, 1, 20_000],
    [ada, 1, 0],
    [ben, 1, 0],
    [ben, 11, 0],
    [ben, 1, 1000],
    [ben, 1, minuteMs + 1],
  ] as const;
  const counts = [];
  for (const [key, m, passedMs] of said) counts.push(await linesAfter(key, m, passedMs));
  expect(counts).toEqual([1, 2, 3, 4, 5, 6]);
  expect(await lists([])).toEqual([[ride.code, true]]);

  expect((await call(`ride/${ride.code}/cancel`, { key: ben }))[1].error).toBe("forbidden");
  expect((await call(`ride/${ride.code}/leave`, { key: ada }))[1].error).toBe("forbidden");
  expect(rideIn(await call(`ride/${ride.code}/leave`, { key: ben })).joined).toBe(false);
  expect((await call(`ride/${ride.code}/cancel`, { key: ada }))[0]).toBe(200);
  expect(await call(`ride/${ride.code}`, { key: ada })).toEqual([404, { error: "gone", now }]);
});

it.each([
  ["a time long past", { start: start - 62 * minuteMs }],
  ["a day beyond the next month", { start: start + 31 * dayMs }],
  ["no laps", { laps: 0 }],
  ["a pace backwards", { pace: { m: "w", lo: 3, hi: 2 } }],
])("refuses to plan %s", async (_, wrong) => {
  expect(await call("create", { key: ada, name: "Ada", ride: { ...plan, ...wrong } })).toEqual([
    400,
    { error: "input", now },
  ]);
});

it("shows yesterday's ride below the ones ahead, and forgets rides and riders in time", async () => {
  const codes = [];
  for (const hours of [0, 50, 3])
    codes.push(
      rideIn(await call("create", { key: ada, name: "Ada", ride: { ...plan, start: start + hours * 60 * minuteMs } }))
        .code,
    );
  const [first, last, second] = codes;
  const list = async () =>
    ((await call("list", { key: ada, friends: [] }))[1].rides as GroupRide[]).map(({ code }) => code);
  expect(await list()).toEqual([first, second, last]);
  now = start + 4 * 60 * minuteMs;
  expect(await list()).toEqual([last, second, first]);
  expect((await call(`ride/${first}/join`, { key: cora, name: "Cora" }))[1].error).toBe("forbidden");
  now = start + 25 * 60 * minuteMs;
  expect(await list()).toEqual([last, second]);
});

it("takes 50 riders to a ride and 20 rides from a rider, and lets nobody guess codes", async () => {
  const { code } = rideIn(await call("create", { key: ada, name: "Ada", ride: plan }));
  const joins = await Promise.all(
    Array.from({ length: 50 }, (_, i) =>
      call(`ride/${code}/join`, { key: i.toString(16).padStart(32, "0"), name: `Rider ${i}` }),
    ),
  );
  expect(joins.filter(([, { error }]) => error === "full")).toHaveLength(1);
  const more = await Promise.all(
    Array.from({ length: 20 }, (_, i) =>
      call("create", { key: ada, name: "Ada", ride: { ...plan, start: plan.start + 60_000 * (i + 1) } }),
    ),
  );
  expect(more.filter(([, { error }]) => error === "limit")).toHaveLength(1);
  // Asked once more, because the answer was late.
  expect(rideIn(await call("create", { key: ada, name: "Ada", ride: plan })).code).toBe(code);
  const guesses = await Promise.all(Array.from({ length: 70 }, () => call("ride/AAAAAA", { key: ben })));
  expect(guesses.filter(([, { error }]) => error === "rate")).toHaveLength(10);
  // Others at the same address still reach their rides.
  expect(rideIn(await call(`ride/${code}`, { key: ada })).code).toBe(code);
  const { code: planned } = rideIn(await call("create", { key: cora, name: "Cora", ride: plan }));
  expect(rideIn(await call(`ride/${planned}`, { key: cora })).code).toBe(planned);
  expect((await call(`ride/${code}`, { key: "short" }))[1].error).toBe("input");

  const adasCode = await codeOf(ada, "Ada");
  const guessed = Array.from({ length: 99 }, () => (adasCode === "AAAAAA" ? "BBBBBB" : "AAAAAA"));
  const list = async (friends: string[]) => (await call("list", { key: ada, friends }))[1].error;
  const lists = [];
  for (let i = 0; i < 11; i++) lists.push(await list([...guessed, adasCode]));
  expect(lists.filter((error) => error === "rate")).toHaveLength(1);
  expect(await list([adasCode])).toBeUndefined();
});

/** Somebody's program at the line of a ride, once the service has answered it. */
async function atLine(code: string, name: string) {
  const socket = new WebSocket(`${url.replace("http", "ws")}/api/groups/live`);
  onTestFinished(() => socket.terminate());
  const heard: string[] = [];
  socket.on("open", () => socket.send(JSON.stringify({ t: "hi", v: 1, room: groupRoomId(code), name, f: 1 })));
  socket.on("message", (text: Buffer) => {
    heard.push((JSON.parse(text.toString()) as { t: string }).t);
  });
  await new Promise((next) => {
    socket.once("message", next);
  });
  return { socket, heard };
}

it("tells everybody at the line when their ride is cancelled, and whoever comes later the same", async () => {
  const [{ code }, { code: other }] = [
    rideIn(await call("create", { key: ada, name: "Ada", ride: plan })),
    rideIn(await call("create", { key: ada, name: "Ada", ride: { ...plan, bots: 0 } })),
  ];
  const [ben, cora, dan] = [await atLine(code, "Ben"), await atLine(code, "Cora"), await atLine(other, "Dan")];
  expect((await call(`ride/${code}/cancel`, { key: ada }))[0]).toBe(200);
  await expect.poll(() => [ben, cora].map(({ heard }) => heard.at(-1))).toEqual(["end", "end"]);
  expect((await atLine(code, "Eve")).heard).toEqual(["end"]);
  expect(dan.heard).not.toContain("end");
});

it("neither offers nor lets anybody cancel a ride that others are still riding", async () => {
  const { code } = rideIn(await call("create", { key: ada, name: "Ada", ride: plan }));
  const { socket: ben } = await atLine(code, "Ben");
  const isOffered = async () => rideCancellable(rideIn(await call(`ride/${code}`, { key: ada })), now);
  const cancel = async () => (await call(`ride/${code}/cancel`, { key: ada }))[0];
  now = start - 1;
  expect(await isOffered()).toBe(true);
  now = start;
  expect([await isOffered(), await cancel()]).toEqual([false, 403]);
  ben.close();
  await expect.poll(isOffered).toBe(true);
  expect(await cancel()).toBe(200);
});

import { expect, it, onTestFinished, vi } from "vitest";
import { blindView } from "../../../tests/tools/blindView";
import { FastRide } from "../../../tests/tools/fastRide";
import { hillyLoop } from "../../../tests/tools/hillyWorld";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import type { GroupSocketHandlers } from "../../online/groups/live/groupRideSocket";
import { ServerClock } from "../../online/groups/live/serverClock";
import { cleanRiderRow, type GroupRow } from "../../online/groups/protocol/messages";
import type { WorldLayout } from "../../world/records";
import { botLooks } from "../../world/riders/looks";
import { routeEntryById } from "../../world/routes/catalog";
import type { FieldRider } from "../session/rideField";
import { quietPorts, type RidePorts } from "../session/ridePorts";
import { RideSession } from "../session/rideSession";
import { NearFigures } from "./nearFigures";
import type { RemoteRider } from "../riders/remoteRider";
import { OnlineRiders, remoteLook } from "./onlineRiders";

it("lets riders from elsewhere join and leave, and tells them four times a second where the own one is", () => {
  const route = hillyLoop();
  const layout = { route, def: { theme: "hills" }, junctions: [] } as unknown as WorldLayout;
  const field = new Map<string, FieldRider>();
  const sent: GroupRow[] = [];
  const greeted: unknown[] = [];
  let heard: GroupSocketHandlers = {};
  const online = new OnlineRiders({
    layout,
    room: "hills",
    settings: { riderName: "  Ada\u200b ", bikeType: "road" },
    field: { join: (rider) => field.set(rider.rider.id, rider), leave: (id) => field.delete(id) },
    joinRoom(room, name, handlers) {
      expect([room, name]).toEqual(["hills", "Ada"]);
      heard = handlers;
      return {
        state: "online",
        social: true,
        ownIds: new Set(["a1"]),
        clock: new ServerClock(),
        send: (row) => sent.push(row),
        finish() {},
        say: () => true,
        greet: (kind, ids) => greeted.push([kind, ids]) > 0,
        close() {
          handlers.onLeave?.("a2");
        },
      };
    },
  });
  heard.onJoin?.("a2", "Ben", "unicycle");
  heard.onRows?.([{ id: "a2", d: 50, l: 1, v: 8, c: 80, p: 200, j: -1 }], [100]);
  online.update(0.01, 0);
  expect(field.get("net:a2")).toMatchObject({
    look: botLooks[1],
    rider: { snapshot: { visible: true, distM: expect.closeTo(51, 0) as number } },
  });

  online.greet(1, ["net:a2"]);
  expect([greeted, online.names, online.met]).toEqual([[[1, ["a2"]]], ["Ben"], true]);
  // The rider is 31 m behind Ben, whom the group no longer waits for once he has stood for long.
  expect(online.togetherFactor(20)).toBeCloseTo(1 + 0.015 * (31 / 2 - 8), 1);
  heard.onRows?.([{ id: "a2", d: 51, l: 1, v: 0, c: 0, p: 0, j: -1 }], [100]);
  for (let i = 0; i < 101; i++) online.update(0.1, 0);
  expect(online.togetherFactor(20)).toBe(1);

  const row = { d: 0, l: 0, v: 0, c: 0, p: 0, j: -1 };
  for (let i = 0; i < 60; i++) online.tell(1 / 60, () => row);
  expect(sent.length).toBeGreaterThanOrEqual(3);
  expect(sent.length).toBeLessThanOrEqual(4);
  heard.onLeave?.("a2");
  expect([field.size, online.count]).toEqual([0, 0]);
  online.dispose();
  expect(remoteLook("a2")).toBe(botLooks[1]);
});

it("gives the nearest a body, one in each step, and leaves the others in the list", () => {
  const drawn: string[] = [];
  const figures = new NearFigures(
    { join: ({ rider }) => drawn.push(rider.id), leave: (id) => drawn.splice(drawn.indexOf(id), 1) },
    3,
  );
  const friends = [0, 50, 100, 150, 200].map((gapM) => {
    const rider = { id: `at${gapM}`, gapM, snapshot: { visible: true } } as unknown as RemoteRider & { gapM: number };
    return { rider, joining: { rider } as unknown as FieldRider };
  });
  const update = (steps: number, fromM: number) => {
    for (let i = 0; i < steps; i++)
      figures.update(0.1, friends, (rider) => (rider as RemoteRider & { gapM: number }).gapM - fromM);
  };
  update(2, 0);
  expect(drawn).toEqual(["at0", "at50"]);
  update(20, 0);
  expect(drawn).toEqual(["at0", "at50", "at100"]);
  update(20, 80);
  expect(drawn).toEqual(["at0", "at50", "at100"]);
  update(20, 200);
  expect(drawn.toSorted()).toEqual(["at100", "at150", "at200"]);
});

/** Starts a ride in a room whose service is played by the test. */
async function openRide(ports: Partial<RidePorts> = {}, frameMs?: number, event?: EventRideInfo) {
  const fast = new FastRide({ frameMs });
  fast.parts.hub.applySettings({ ...fast.parts.hub.settings, online: true });
  const sent: GroupRow[] = [];
  const close = vi.fn();
  let heard: GroupSocketHandlers = {};
  const session = new RideSession(
    {} as HTMLElement,
    { def: routeEntryById("spiegelsee")!, laps: 1, bots: 0, ghost: false, collect: false, quality: 0, event },
    {
      ...fast.parts,
      ports: {
        ...fast.parts.ports,
        createView: blindView,
        joinRoom(_, __, handlers) {
          heard = handlers;
          return {
            state: "online",
            social: true,
            ownIds: new Set(["a1"]),
            clock: new ServerClock(),
            send: (row) => sent.push(row),
            finish() {},
            say: () => true,
            greet: () => true,
            close,
          };
        },
        ...ports,
      },
    },
  );
  onTestFinished(() => session.dispose());
  await session.load(() => {});
  return { fast, session, sent, heard, close };
}

it("times everybody over the marks, also those who are too far away for a body", async () => {
  const timed = new Map<number, string[]>();
  const { fast, heard } = await openRide({
    createSegments: (...parts) => ({
      ...quietPorts.createSegments(...parts),
      update: (rideS, riders) => {
        timed.set(rideS, [
          ...(timed.get(rideS) ?? []),
          ...riders.flatMap(({ id, mainM }) => (mainM === null ? [] : id)),
        ]);
      },
    }),
  });
  const ids = Array.from({ length: 20 }, (_, i) => `r${i}`);
  for (const [i, id] of ids.entries()) {
    heard.onJoin?.(id, id, "road");
    heard.onRows?.([{ id, d: 100 * i, l: 1, v: 8, c: 80, p: 200, j: -1 }], [100]);
  }
  fast.pass(10);
  expect([...timed.values()].at(-1)!.toSorted()).toEqual(["self", ...ids.map((id) => `net:${id}`)].toSorted());
});

it("lets others see the rider roll out beyond the line, and tells them once in a slow frame", async () => {
  const { fast, session, sent, close } = await openRide({}, 1000);
  fast.pass(10);
  const { course } = session.stage!;
  course.distM = course.totalM - 1;
  const before = sent.length;
  fast.pass(6);
  expect([session.phase, sent.length - before]).toEqual(["finish", 6]);
  const [last, { distM }] = [sent.at(-1)!, session.stage!.own.snapshot];
  expect(last).toMatchObject({
    v: 0,
    p: fast.parts.hub.live.powerW,
    d: expect.closeTo(distM - course.totalM, 3) as number,
  });
  expect(last.d).toBeGreaterThan(5);
  expect(close).not.toHaveBeenCalled();
});

it("ranks the rider at the line by itself, also while the connection hangs, until the service's list does", async () => {
  const { fast, session, heard } = await openRide({}, undefined, {
    id: "gr-abcdef",
    title: "",
    kind: "race",
    startAt: 0,
    wkg: null,
    together: false,
    token: "token",
  });
  fast.pass(10);
  const { course, ranking } = session.stage!;
  course.distM = course.totalM - 1;
  const places = () => ranking.results.map(([id]) => id);
  while (session.phase !== "finish") fast.pass(1);
  const seen = [places()];
  const ben = ["a2", "Ben", session.finish!.timeS - 1, 0] as const;
  const ada = ["a1", "Ada", session.finish!.timeS, 0] as const;
  for (const listed of [[ben], [ben, ada]]) {
    heard.onResults?.(listed);
    seen.push(places());
  }
  expect(seen).toEqual([["self"], ["a2", "self"], ["a2", "a1"]]);
});

it("is gone for the others as soon as the rider stops on the way", async () => {
  const { fast, session, sent, close } = await openRide();
  fast.pass(10);
  session.endEarly();
  const before = sent.length;
  fast.pass(5);
  expect([before > 0, sent.length - before, close.mock.calls.length, session.stage!.online.state]).toEqual([
    true,
    0,
    1,
    null,
  ]);
});

it("stays in others' sight where a group that keeps together pulls the rider down a pass", async () => {
  const { fast, session, sent, heard } = await openRide({}, undefined, {
    id: "gr-abcdef",
    title: "",
    kind: "group",
    startAt: 0,
    wkg: null,
    together: true,
  });
  fast.pass(10);
  heard.onJoin?.("a2", "Ben", "road");
  heard.onRows?.([{ id: "a2", d: session.stage!.course.lapM + 200, l: 1, v: 20, c: 0, p: 0, j: -1 }], [100]);
  session.stage!.own.speedMs = 30;
  fast.parts.hub.setSpeed(30);
  fast.pass(0.5);
  expect(sent.at(-1)!.v).toBeGreaterThan(30);
  expect(cleanRiderRow(sent.at(-1)!)).toBeDefined();
});

it("writes down the way that riders see, where a group that keeps together holds them back, and remembers who that was", async () => {
  const { fast, session, heard } = await openRide({}, undefined, {
    id: "gr-abcdef",
    title: "",
    kind: "group",
    startAt: 0,
    wkg: null,
    together: true,
  });
  heard.onJoin?.("a2", "Ben", "road");
  const rideWith = (id: string, seconds: number) => {
    for (let i = 0; i < seconds; i++) {
      heard.onRows?.([{ id, d: Math.max(0, session.stage!.course.lapM - 40), l: 1, v: 5, c: 80, p: 100, j: -1 }], [0]);
      fast.pass(1);
    }
  };
  rideWith("a2", 60);
  // The service may notice only later that the first connection is lost.
  heard.onJoin?.("a3", "Ben", "road");
  rideWith("a3", 2);
  heard.onLeave?.("a2");
  rideWith("a3", 58);
  const shownM = session.stage!.course.distM;
  session.endEarly();
  expect(shownM).toBeLessThan(0.95 * fast.parts.hub.live.distanceM);
  expect(Math.abs(session.finish!.distM - shownM)).toBeLessThan(15);
  expect([fast.saved[0].distanceM, session.fellows]).toEqual([
    session.finish!.distM,
    [{ id: "a3", name: "Ben", isHere: true }],
  ]);
});

it.each([
  { what: "comes back after a lost connection", steps: ["+b1", "-b1", "+b2"], renamed: ["net:b1 net:b2"] },
  { what: "is back before the service has noticed the loss", steps: ["+b1", "+b2", "-b1"], renamed: ["net:b1 net:b2"] },
  {
    what: "is back while the service still repeats what they told last",
    steps: ["+b1", "+b2", "~b1", "-b1"],
    renamed: ["net:b1 net:b2"],
  },
  {
    what: "had put the phone away before it lost the connection",
    steps: ["+b1", "+b2", ...Array<string>(8).fill("b2"), "-b1"],
    renamed: ["net:b1 net:b2"],
  },
  { what: "leaves a namesake behind", steps: ["+b1", "+b2", "b1", "-b1"], renamed: [] },
  {
    what: "has a namesake when our own connection was lost",
    steps: ["+b1", "+b2", "b1", "-b1", "-b2", "+b1", "+b2"],
    renamed: [],
  },
])("a friend who $what is known by $renamed", async ({ steps, renamed }) => {
  const told: string[] = [];
  const clock = vi.spyOn(performance, "now");
  onTestFinished(() => clock.mockRestore());
  const { fast, heard } = await openRide({
    createSegments: (...parts) => ({
      ...quietPorts.createSegments(...parts),
      rename: (formerId, id) => {
        told.push(`${formerId} ${id}`);
      },
    }),
  });
  for (const [i, step] of steps.entries()) {
    clock.mockReturnValue(4000 * i);
    const id = step.replace(/^[+~-]/, "");
    if (step.startsWith("+")) heard.onJoin?.(id, "Ben", "road");
    if (step.startsWith("-")) heard.onLeave?.(id);
    else heard.onRows?.([{ id, d: 50, l: 1, v: 8, c: 80, p: 200, j: -1 }], [step.startsWith("~") ? 5000 : 0]);
    clock.mockReturnValue(4000 * (i + 1));
    fast.pass(0.5);
  }
  expect(told).toEqual(renamed);
});

it.each([
  { who: "draw a picture every four seconds", silentS: 4 },
  { who: "look at another page for ten seconds", silentS: 10 },
  { who: "look at another page until the start", silentS: 40 },
])("counts riders of one name who $who when another one comes", async ({ silentS }) => {
  const { session, heard } = await openRide();
  const now = vi.spyOn(performance, "now").mockReturnValue(0);
  onTestFinished(() => now.mockRestore());
  for (const id of ["b1", "b2", "b3"]) heard.onJoin?.(id, "Fahrer", "road");
  now.mockReturnValue(1000 * silentS);
  heard.onJoin?.("b4", "Fahrer", "road");
  expect(session.stage!.online.count).toBe(4);
});

it.each([
  { when: "the world still loads", refusedS: 0 },
  { when: "they wait at the line", refusedS: 20 },
  { when: "they are on the road", refusedS: 70, isUnderway: true },
])("starts nobody unasked into a ride that is cancelled, when $when", async ({ refusedS, isUnderway = false }) => {
  const event: EventRideInfo = {
    id: "gr-abcdef",
    title: "",
    kind: "group",
    startAt: 1_700_000_060_000,
    wkg: null,
    together: true,
  };
  const refuses = {
    joinRoom: (...[, , { onRefused }]: Parameters<RidePorts["joinRoom"]>) => {
      onRefused?.();
      return null;
    },
  };
  const { fast, session, heard } = await openRide(refusedS === 0 ? refuses : {}, undefined, event);
  heard.onJoin?.("a2", "Ben", "road");
  heard.onRows?.([{ id: "a2", d: 0, l: 1, v: 0, c: 0, p: 0, j: -1 }], [100]);
  fast.pass(refusedS + 1);
  heard.onRefused?.();
  fast.pass(10);
  const chosen = session.phase;
  session.resume();
  fast.pass(10);
  expect([chosen, session.phase, session.fellows.map(({ name }) => name)]).toEqual(
    isUnderway ? ["ride", "ride", ["Ben"]] : ["paused", "ride", []],
  );
});

import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { openGroupService } from "../server/groups/service";
import type { GroupResultRow } from "../src/core/groupResults";
import { seededRandom } from "../src/core/random";
import { GroupRideSocket } from "../src/online/groups/live/groupRideSocket";
import { upcomingEvents } from "../src/online/groups/protocol/events";
import { shortestTimeS } from "../src/online/groups/protocol/routeLengths";
import { emptyDatabase } from "./tools/emptyDatabase";
import { FakeSocket } from "./tools/fakeSocket";
import { Wire } from "./tools/faultyNetwork";

const names = ["Ada", "Ben", "Cora", "Dan", "Eva", "Finn"];
/** Leaves right after the finish, without seeing the others arrive. */
const leaver = "Finn";
const stepMs = 50;
const faultyMs = 180_000;
const quietMs = 40_000;

const say = (wire: Wire, message: object, times?: number) => wire.programEnd.send(JSON.stringify(message), times);

/** What strangers do each second who would spoil the rides of all others. None of them stays. */
const moods = {
  "asks and never reads": (wire: Wire, event: string) => {
    wire.serviceEnd.bufferedAmount = 2e6;
    say(wire, { t: "q", e: [event] });
  },
  "floods the room next door": (wire: Wire) => {
    say(wire, { t: "hi", v: 1, room: "domrunde", name: "Eve", f: 1 });
    say(wire, { t: "s", d: 1, l: 0, v: 9, c: 90, p: 200, j: -1 }, 600);
  },
  "makes up a finish": (wire: Wire, event: string) => {
    say(wire, { t: "hi", v: 1, room: event, name: "Eve", f: 1 });
    say(wire, { t: "fin", s: 0.001, k: `token ${Date.now()}`, late: false });
    wire.programEnd.close();
  },
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("WebSocket", FakeSocket);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Any other number makes another afternoon: FAULT_SEED=17 npx vitest run tests/groupFaults.test.ts
const seeds = process.env.FAULT_SEED ? process.env.FAULT_SEED.split(",").map(Number) : [1, 2, 3];

it.each(seeds)(
  "brings riders together again after lost connections, restarts and wrong clocks, whatever strangers do, and counts each finish once (seed %i)",
  async (seed) => {
    const random = seededRandom(seed);
    const between = (low: number, high: number) => low + (high - low) * random();
    const chance = (everyS: number) => random() < stepMs / 1000 / everyS;
    const database = emptyDatabase();
    const [race] = upcomingEvents(Date.UTC(2026, 6, 1, 16), 1, () => true);
    // The moment from which riders can possibly arrive.
    const startMs = race.startAt + 1000 * shortestTimeS(race.routeId, race.laps);
    vi.setSystemTime(startMs);

    let isFaulty = true;
    const openService = () =>
      openGroupService({
        database,
        now: Date.now,
        steadyNow: Date.now,
        log: (fault) => {
          throw new Error(fault);
        },
        addressOf: () => "::1",
      });
    let service: ReturnType<typeof openService> | null = openService();
    const wires = new Set<Wire>();
    const conditions = {
      delayMs: () => (isFaulty && random() < 0.05 ? between(0, 3000) : between(20, 60)),
      steadyMs: Date.now,
      service: () => service?.socketRoute ?? null,
    };

    const riders = names.map((name, i) => {
      const clock = { runs: 1 + between(-1e-4, 1e-4), wrongMs: between(-1e6, 1e6) };
      const steadyMs = () => (Date.now() - startMs) * clock.runs + 5000;
      const rider = {
        name,
        clock,
        wire: undefined as Wire | undefined,
        results: [] as readonly GroupResultRow[],
        heardMs: new Map<string, number>(),
        finishMs: startMs + between(faultyMs / 3, faultyMs),
        timeS: 0,
        offMs: 0,
        mayBeOffMs: 0,
      };
      const socket = new GroupRideSocket(
        "ws://x",
        race.id,
        name,
        {
          onResults: (rows) => {
            rider.results = rows;
          },
          onRows: (rows) => {
            for (const { id } of rows) rider.heardMs.set(socket.names.get(id)!, Date.now());
          },
        },
        "road",
        {
          steadyMs,
          wallMs: () => startMs + steadyMs() + clock.wrongMs,
          open() {
            rider.wire = new Wire(conditions);
            wires.add(rider.wire);
            return rider.wire.programEnd as unknown as WebSocket;
          },
        },
      );
      onTestFinished(() => socket.close());
      const ride = () => {
        if (name === leaver && rider.timeS > 0) return;
        if ((Date.now() - startMs) % 250 === 0)
          socket.send({ d: (Date.now() - startMs) / 100 + i, l: 0, v: 10, c: 90, p: 200, j: -1 });
        const { offsetMs, rttMs } = socket.clock;
        if (rider.timeS > 0 || Date.now() < rider.finishMs || offsetMs === undefined) return;
        rider.finishMs = Date.now();
        rider.timeS = (socket.clock.now() - race.startAt) / 1000;
        rider.offMs = Math.abs(socket.clock.now() - Date.now());
        rider.mayBeOffMs = rttMs! / 2;
        socket.finish(rider.timeS, `token-${name}`, false);
        if (name === leaver) socket.close();
      };
      return { ...rider, rider, socket, ride };
    });

    const strangers = Object.entries(moods).map(([mood, spoil]) => ({ mood, spoil, wire: new Wire(conditions) }));
    const spoilAll = () => {
      for (const stranger of strangers) {
        if (stranger.wire.programEnd.readyState !== FakeSocket.OPEN) wires.add((stranger.wire = new Wire(conditions)));
        stranger.spoil(stranger.wire, race.id);
      }
    };

    let downUntilMs = 0;
    const breakSomething = () => {
      for (const { rider } of riders) {
        if (chance(25)) rider.wire?.cut();
        if (chance(25) && rider.wire)
          rider.wire.hangsUntilMs = random() < 0.5 ? Infinity : Date.now() + between(1000, 30_000);
        if (chance(20)) rider.clock.wrongMs += between(-60_000, 60_000);
      }
      if (service && chance(60)) {
        service.close();
        service = null;
        downUntilMs = Date.now() + between(500, 5000);
        for (const wire of wires) wire.serviceEnd.terminate();
        wires.clear();
      }
    };
    for (let passedMs = 0; passedMs < faultyMs + quietMs; passedMs += stepMs) {
      isFaulty = passedMs < faultyMs;
      if (isFaulty) breakSomething();
      if (!service && Date.now() >= downUntilMs) service = openService();
      for (const { ride } of riders) ride();
      if (passedMs % 1000 === 0) spoilAll();
      await vi.advanceTimersByTimeAsync(stepMs);
    }

    for (const { rider, socket } of riders) {
      if (rider.name === leaver) {
        expect(socket.state).toBe("offline");
        continue;
      }
      const others = names.filter((name) => name !== rider.name && name !== leaver);
      const about = `seed ${seed}, ${rider.name}`;
      expect([...socket.names.values()].toSorted(), about).toEqual(others);
      expect(
        others.filter((name) => Date.now() - (rider.heardMs.get(name) ?? 0) > 1000),
        `${about} doesn't hear`,
      ).toEqual([]);
      expect(rider.results.map(([, name]) => name).toSorted(), `${about}'s list`).toEqual(names);
      // Clocks that run wrong add a little until the next ping.
      expect(rider.offMs, `${about}'s time`).toBeLessThanOrEqual(rider.mayBeOffMs + 30);
    }
    expect(
      strangers.filter(({ wire }) => wire.programEnd.readyState === FakeSocket.OPEN).map(({ mood }) => mood),
    ).toEqual([]);
    service?.close();
  },
);
